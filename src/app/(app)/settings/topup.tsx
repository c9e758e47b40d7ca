export { TopUpScreen as default } from '@/components/account/TopUpScreen';
