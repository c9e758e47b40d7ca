export { ZenView as default } from '@/components/todos/ZenView';
