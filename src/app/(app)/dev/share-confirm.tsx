export { ShareConfirmFixture as default } from '@/components/dev/ShareConfirmFixture';
