export { TaskRoute as default } from '@/components/conversation/routes/taskRoutes';
