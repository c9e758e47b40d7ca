/** Reads the changes to todos that are kept on the device. Few starts find any, so it loads when there are some. */
import { z } from 'zod';
import { openWindows, THIS_WINDOW } from '@/platform/openWindows';
import { mobileCacheScope } from '../cache/cacheScope';
import { loadTodoEdits } from '../settings/persistence';
import { isInMemory, keepEdit } from './keptEdits';
import type { TodoEdit } from './todoEdit';
import { LinkedSessionsSchema, TodoItemSchema } from './todoRecords';

const FieldsSchema = z
  .looseObject({
    id: z.string(),
    title: z.string(),
    done: z.boolean(),
    createdAt: z.number(),
    updatedAt: z.number(),
    completedAt: z.number(),
    linkedSessions: LinkedSessionsSchema,
  })
  .partial();

const KeptEditSchema = z.object({
  id: z.string(),
  scope: z.string(),
  windowId: z.string(),
  keptAt: z.number(),
  edit: z.object({
    todo: TodoItemSchema,
    fields: FieldsSchema.nullable().optional(),
    place: z
      .object({ group: z.enum(['undone', 'done']), index: z.number() })
      .nullable()
      .optional(),
    isNew: z.boolean().optional(),
    seenVersion: z.number().optional(),
  }),
});

/** All windows' changes for the current account, oldest first. */
function keptEdits() {
  return allKeptEdits()
    .filter(({ scope }) => scope === mobileCacheScope())
    .sort((a, b) => a.keptAt - b.keptAt);
}

/** Also those of an account whose sign-in has expired. */
export function allKeptEdits() {
  return loadTodoEdits().flatMap((stored) => KeptEditSchema.safeParse(stored).data ?? []);
}

/**
 * Takes over the changes that no open window has in memory. Two tabs that start at once may take the same: written a second
 * time, a change has no effect.
 */
export async function takeLeftEdits(): Promise<TodoEdit[]> {
  if (keptEdits().length === 0) return [];
  const open = await openWindows();
  return keptEdits().flatMap(({ id, windowId, edit }) => {
    if (isInMemory(id) || (windowId !== THIS_WINDOW && open.has(windowId))) return [];
    const { todo, fields } = edit;
    // A reopened todo loses the time at which it was done, which JSON can't say.
    const isReopened = fields?.done === false && todo.completedAt === undefined;
    const left: TodoEdit = isReopened ? { ...edit, fields: { ...fields, completedAt: undefined } } : edit;
    keepEdit(left, id);
    return left;
  });
}
