/*
 * Checks requests about scheduled tasks and passes them to the machine's schedules, which keep and
 * run the tasks. A new task needs a prompt and a schedule, while an update carries just the fields
 * that should change.
 */
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const id = z.string();

/**
 * The kind decides which other fields are required: an expression for cron, a whole number of
 * seconds from 1 up for every, a time for at, and nothing for manual. The strings for cron and at
 * are not checked for their format here.
 */
const schedule = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('cron'), expr: z.string() }),
  z.object({ kind: z.literal('every'), every_seconds: z.int().min(1), anchor: z.string().optional() }),
  z.object({ kind: z.literal('at'), at: z.string() }),
  z.object({ kind: z.literal('manual') }),
]);

export const scheduleOperations = ({ schedules }: MachineParts): Operations => ({
  'list-scheduled-tasks': operation(NO_PARAMS, () => ({ success: true, tasks: schedules.list() })),

  'get-scheduled-task': operation(z.object({ id }), (params) => ({
    success: true,
    task: schedules.get(params.id),
  })),

  'create-scheduled-task': operation(
    z.object({
      name: z.string().optional(),
      task_prompt: z.string().trim().min(1),
      schedule,
      workdir: z.string().optional(),
      session_id: z.string().optional(),
    }),
    (task) => ({ success: true, task: schedules.create(task) }),
  ),

  'update-scheduled-task': operation(
    z.object({
      id,
      name: z.string().optional(),
      task_prompt: z.string().optional(),
      schedule: schedule.optional(),
      timezone: z.string().optional(),
      workdir: z
        .string()
        .nullish()
        .transform((path) => (path === null ? '' : path)),
      profile_id: z.string().nullish(),
      reasoning_effort: z.string().nullish(),
      delete_after_run: z.boolean().optional(),
    }),
    ({ id: taskId, ...change }) => {
      // Drops the fields that weren't given, so that undefined can't overwrite a stored value.
      // Null is kept: with no name and a profile_id of null, the change is just the null
      // profile_id. A workdir of null has already become an empty string in the schema.
      const given = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined));
      return { success: true, task: schedules.update(taskId, given) };
    },
  ),

  'set-scheduled-task-status': operation(
    z.object({ id, status: z.enum(['active', 'paused', 'completed']) }),
    ({ id: taskId, status }) => ({ success: true, task: schedules.setStatus(taskId, status) }),
  ),

  'run-scheduled-task-now': operation(z.object({ id }), (params) => ({
    success: true,
    sessionId: schedules.runNow(params.id),
  })),

  'delete-scheduled-task': operation(z.object({ id }), (params) => {
    // The result of the deletion isn't passed on, so the reply is the same for each id unless the
    // call throws.
    schedules.delete(params.id);
    return { success: true };
  }),
});
