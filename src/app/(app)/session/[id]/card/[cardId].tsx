export { CardRoute as default } from '@/components/conversation/routes/taskRoutes';
