export { WobbaRouteScreen as default } from '@/components/conversation/routes/WobbaRouteScreen';
