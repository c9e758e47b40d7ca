export { TaskThreadRoute as default } from '@/components/conversation/routes/taskRoutes';
