export { LongPressSelectFixture as default } from '@/components/dev/LongPressSelectFixture';
