import { randomUUID } from '@/utils/randomUUID';
import { composeOutboxMessage } from '../submissions/outboxMessage';
import { messageDispatch } from './messageDispatch';

/** Posts a text as if the user had typed it. When that fails, its bubble is marked before the promise rejects. */
export async function submitAsUser(sessionId: string, written: string): Promise<void> {
  const text = written.trim();
  if (!text) return;
  const plain = { images: [], skills: [], goalMode: false, goalBudget: null };
  await messageDispatch.queue(sessionId, composeOutboxMessage({ id: randomUUID(), text, ...plain }));
}
