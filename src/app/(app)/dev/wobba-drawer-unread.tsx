export { WobbaDrawerUnreadDev as default } from '@/components/dev/WobbaDrawerUnreadDev';
