export { CallContactScreen as default } from '@/components/wobba/WobbaMainRedirect';
