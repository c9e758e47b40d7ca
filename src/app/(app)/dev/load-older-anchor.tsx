export { LoadOlderAnchorDev as default } from '@/components/dev/LoadOlderAnchorDev';
