export { DemoPage as default } from '@/components/dev/demo/DemoPage';
