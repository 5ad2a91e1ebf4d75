export { getToastClassName, getToastStyle, getViewportPosition, TOAST_CONFIG } from './config';
export { formatFileSize } from './format-file-size';
export { DEFAULT_TOAST_OPTIONS, toast } from './service';
export { raiseToast, type ToastHandle, type ToastOptions } from './store';
export { ToastCard, type ToastType } from './ToastCard';
export { Toaster } from './Toaster';
