export { Tools2Screen as default } from '@/components/dev/Tools2Screen';
