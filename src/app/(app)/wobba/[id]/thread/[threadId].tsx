export { WobbaThreadRouteScreen as default } from '@/components/shell/home/WobbaRouteScreen';
