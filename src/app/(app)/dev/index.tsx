export { DevScreen as default } from '@/components/dev/menu/DevScreen';
