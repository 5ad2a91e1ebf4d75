export { PageErrorBoundary } from './PageErrorBoundary';
export { SectionErrorBoundary } from './SectionErrorBoundary';
