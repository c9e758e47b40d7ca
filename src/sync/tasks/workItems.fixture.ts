/** Work items as a machine sends them, with only what a test says about them. */
import { expect } from 'vitest';
import { parseWobbaWorkItems, type WobbaWorkItemsResponse } from './workItemRecords';

type Wire = Record<string, unknown>;

export const thread = (threadId: string, state: string, more: Wire = {}) => ({ threadId, state, ...more });
export const card = (cardId: string, more: Wire = {}) => ({ cardId, title: cardId, open: true, ...more });
export const item = (todoId: string, more: Wire = {}) => ({
  todoId,
  wobbaId: 'w',
  title: todoId,
  ...more,
});

export function response(more: Wire = {}): WobbaWorkItemsResponse {
  return parseWobbaWorkItems({ wobbaId: 'w', revision: 1, ...more }) ?? expect.fail('unreadable response');
}
