export { WobbaListWorkingDev as default } from '@/components/dev/WobbaListWorkingDev';
