export { TaskRoute as default } from '@/components/tasks/pages/taskRoutes';
