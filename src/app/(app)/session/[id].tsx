export { SessionRouteScreen as default } from '@/components/conversation/routes/SessionRouteScreen';
