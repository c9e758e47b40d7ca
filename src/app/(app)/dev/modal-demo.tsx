export { ModalDemoScreen as default } from '@/components/dev/ModalDemoScreen';
