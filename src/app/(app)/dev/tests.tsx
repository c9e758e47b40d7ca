export { TestsScreen as default } from '@/components/dev/TestsScreen';
