export { PageErrorBoundary } from './PageErrorBoundary';
export { ScreenErrorBoundary } from './ScreenErrorBoundary';
export { SectionErrorBoundary } from './SectionErrorBoundary';
