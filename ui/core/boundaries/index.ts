export { PageErrorBoundary } from './PageErrorBoundary';
export { PartErrorBoundary } from './PartErrorBoundary';
export { ScreenErrorBoundary } from './ScreenErrorBoundary';
export { SectionErrorBoundary } from './SectionErrorBoundary';
