export { ShareBubbleFixture as default } from '@/components/dev/ShareBubbleFixture';
