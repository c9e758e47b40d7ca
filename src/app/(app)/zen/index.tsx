export { ZenHome as default } from '@/components/todos/ZenHome';
