export { MessagesDemoScreen as default } from '@/components/dev/MessagesDemoScreen';
