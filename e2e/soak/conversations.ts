/** The conversations of the account, as their machines store them. */
import { setTimeout as pause } from 'node:timers/promises';
import { z } from 'zod';
import type { LocalMachine } from '../../local-platform/contract';

export type Conversation = { machineId: string; sessionId: string };

/** Together with their answers, more than a window keeps of a transcript. */
const EARLIER_MESSAGES = 75;
const PAGE_ROWS = 1000;

const QueueSchema = z.object({ messages: z.array(z.unknown()) });
const SessionSchema = z.object({ session: z.object({ thinking: z.boolean() }) });
const PageSchema = z.object({
  messages: z.array(z.object({ role: z.string(), text: z.string() })),
  hasMore: z.boolean(),
});

/** The answers are like the later ones, so that the heap only grows by memory that isn't released. */
export async function fillConversation(machine: LocalMachine, sessionId: string): Promise<void> {
  const ask = (scope: string, method: string, params = {}) => machine.call({ scope, method, params });
  for (let number = 1; number <= EARLIER_MESSAGES; number++) {
    const id = `${sessionId}-earlier-${number}`;
    await ask(sessionId, 'queue-message', { id, text: `essay 400, fast: earlier ${number}` });
  }
  const isBusy = async () =>
    QueueSchema.parse(await ask(sessionId, 'queue-list')).messages.length > 0 ||
    SessionSchema.parse(await ask(machine.id, 'get-session', { id: sessionId })).session.thinking;
  while (await isBusy()) await pause(100);
}

/** The user's messages, the oldest first. */
export async function storedMessages(machine: LocalMachine, sessionId: string): Promise<string[]> {
  const texts: string[] = [];
  for (let offset = 0, isOver = false; !isOver; offset += PAGE_ROWS) {
    const params = { sessionId, limit: PAGE_ROWS, offset };
    const { messages, hasMore } = PageSchema.parse(
      await machine.call({ scope: machine.id, method: 'get-session-messages', params }),
    );
    texts.push(...messages.flatMap(({ role, text }) => (role === 'user' && !isReport(text) ? text : [])));
    isOver = !hasMore;
  }
  return texts.reverse();
}

/** The reports of other threads are stored as user messages too, but show as a line. */
const isReport = (text: string) => text.startsWith('[');
