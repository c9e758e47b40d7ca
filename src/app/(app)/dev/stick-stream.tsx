export { StickStreamDev as default } from '@/components/dev/StickStreamDev';
