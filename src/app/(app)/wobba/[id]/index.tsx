export { WobbaRouteScreen as default } from '@/components/shell/home/WobbaRouteScreen';
