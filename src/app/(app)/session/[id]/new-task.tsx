export { NewTaskRoute as default } from '@/components/conversation/routes/NewTaskRoute';
