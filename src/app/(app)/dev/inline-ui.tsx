export { InlineUiDemo as default } from '@/components/dev/InlineUiDemo';
