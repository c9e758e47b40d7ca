export { InputStylesDemo as default } from '@/components/dev/InputStylesDemo';
