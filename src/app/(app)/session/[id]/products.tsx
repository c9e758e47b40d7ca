export { SessionProductsScreen as default } from '@/components/conversation/products/SessionProductsScreen';
