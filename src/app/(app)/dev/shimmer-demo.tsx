export { ShimmerDemoScreen as default } from '@/components/dev/ShimmerDemoScreen';
