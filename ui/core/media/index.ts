export { useRecorder } from './use-recorder';
