export { WobbaThreadRouteScreen as default } from '@/components/conversation/routes/WobbaRouteScreen';
