export { ListDemoScreen as default } from '@/components/dev/ListDemoScreen';
