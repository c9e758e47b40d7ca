export { TaskThreadRoute as default } from '@/components/tasks/pages/taskRoutes';
