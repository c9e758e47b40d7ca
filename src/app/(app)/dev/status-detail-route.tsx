export { StatusRouteFixture as default } from '@/components/dev/StatusRouteFixture';
