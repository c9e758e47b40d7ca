export { ScheduledTasksScreen as default } from '@/components/tasks/scheduled/ScheduledTasksScreen';
