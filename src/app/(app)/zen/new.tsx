export { ZenAdd as default } from '@/components/todos/ZenAdd';
