export { BubbleLayoutFixture as default } from '@/components/dev/BubbleLayoutFixture';
