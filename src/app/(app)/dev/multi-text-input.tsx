export { MultiTextInputDemo as default } from '@/components/dev/MultiTextInputDemo';
