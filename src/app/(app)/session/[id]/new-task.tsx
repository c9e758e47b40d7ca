export { NewTaskRoute as default } from '@/components/tasks/pages/NewTaskRoute';
