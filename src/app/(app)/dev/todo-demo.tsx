export { TodoDemoScreen as default } from '@/components/dev/TodoDemoScreen';
