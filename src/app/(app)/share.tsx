export { ShareRoute as default } from '@/components/share/ShareScreen';
