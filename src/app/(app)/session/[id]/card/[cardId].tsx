export { CardRoute as default } from '@/components/tasks/pages/taskRoutes';
