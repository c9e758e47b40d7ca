export { RootErrorBoundary as ErrorBoundary } from '@/components/shell/RootErrorBoundary';
export { RootLayout as default } from '@/components/shell/RootLayout';
