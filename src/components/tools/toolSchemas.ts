/**
 * How the inputs and results of tools are read. Agents leave fields out and add their own; a record that fits
 * badly fails as a whole, and the call is then shown plainly.
 */
import { z } from 'zod';

const PlanItemSchema = z.looseObject({
  id: z.string().nullish(),
  content: z.string(),
  /** "pending", "in_progress" or "completed"; some agents have further ones. */
  status: z.string(),
});

const PlanInputSchema = z.looseObject({
  todos: z.array(PlanItemSchema).nullish(),
  explanation: z.string().nullish(),
});

const TaskInputSchema = z.looseObject({
  prompt: z.string().describe('The task for the agent to perform').optional(),
  subagent_type: z.string().describe('The type of specialized agent to use').optional(),
});

const EditInputSchema = z.looseObject({
  file_path: z.string().nullish(),
  old_string: z.string().nullish(),
  new_string: z.string().nullish(),
  replace_all: z.boolean().nullish(),
});

export const toolInputSchemas = {
  Task: TaskInputSchema,
  Edit: EditInputSchema,
  MultiEdit: z.looseObject({ file_path: z.string().nullish(), edits: z.array(EditInputSchema).nullish() }),
  Write: z.looseObject({ file_path: z.string().nullish(), content: z.string().nullish() }),
  TodoWrite: PlanInputSchema,
  update_plan: PlanInputSchema,
  ExitPlanMode: z.looseObject({ plan: z.string().nullish() }),
};

export const toolResultSchemas = {
  /** A record without output is no result of a command, and is shown as it is. */
  Bash: z
    .looseObject({ stdout: z.string().nullish(), stderr: z.string().nullish() })
    .refine(({ stdout, stderr }) => typeof (stdout ?? stderr) === 'string'),
  TodoWrite: z.looseObject({ newTodos: z.array(PlanItemSchema).nullish() }),
};
