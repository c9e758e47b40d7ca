/** The scheduled tasks of each machine, read once for all who show them. */
import { createMachineReader } from '@/loading/machineReader';
import { machineListScheduledTasksStrict, type ScheduledTask } from '../ops/scheduledTasks';

export const SCHEDULED_TASKS_FRESH_MS = 20_000;

export const scheduledTasksReader = createMachineReader<readonly ScheduledTask[]>(
  'scheduled tasks',
  machineListScheduledTasksStrict,
  {
    freshMs: SCHEDULED_TASKS_FRESH_MS,
    changedBy: ['norvo:scheduled-tasks-updated'],
  },
);

export const {
  read: readScheduledTasks,
  cached: cachedScheduledTasks,
  invalidate: invalidateScheduledTasks,
  subscribe: subscribeScheduledTasks,
} = scheduledTasksReader;
