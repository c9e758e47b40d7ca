export { StyleRuntimeDemo as default } from '@/components/dev/StyleRuntimeDemo';
