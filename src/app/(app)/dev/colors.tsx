export { ColorsScreen as default } from '@/components/dev/ColorsScreen';
