/*
 * Creates the conversations that a machine starts with: the ready-made long ones, an empty one if
 * wanted, and a welcome with a single message. For the long ones it writes only the session
 * record, since SessionBook takes their rows from the ready-made rows it was given. A marker in
 * the store for each conversation decides whether it is still to be created.
 */
import type { RecordStore } from '../contract';
import type { Beginning } from './beginnings';
import type { SessionBook } from './sessions';
import { readyConversation } from './transcript/readyConversation';
import { agentRecord } from './transcript/rows';
import type { ReadyRows } from './transcript/transcript';

export const WELCOME_SESSION_ID = 'welcome';
/** A conversation without any messages. */
const EMPTY_SESSION_ID = 'empty-conversation';
/**
 * Session ids with their number of rows.
 */
const LONG_SESSIONS = new Map([
  // A short one, to compare the others with.
  ['short-conversation', 200],
  ['long-conversation', 2000],
  ['very-long-conversation', 20_000],
]);

export const WELCOME = `Hello! I am a Wobba, as your agents are called here, but only a small stand-in for a real one.

Write **help** to see what I can show, or begin with one of these:

- \`markdown\` for an answer with everything in it
- \`run git status\` for a real command, which I only run when you allow it
- \`plan\` for a list of steps that I tick off`;

/** The long ready-made conversations by session id. Their last rows have the given time. */
export const readyConversations = (endsAt: number): Map<string, ReadyRows> =>
  new Map([...LONG_SESSIONS].map(([id, count]) => [id, readyConversation(id, count, endsAt)]));

/**
 * Kept apart from the session's own key, which SessionBook.remove deletes, so the marker outlives
 * the conversation.
 */
const seededKey = (sessionId: string) => `machine/seeded/${sessionId}`;

/** Creates the first conversations only once, so that a deleted one doesn't come back. */
export function seedConversations(
  store: RecordStore,
  sessions: SessionBook,
  path: string,
  { welcome, hasEmptyConversation }: Beginning,
  ready: ReadonlyMap<string, ReadyRows>,
): void {
  // The marker is written last. If a run ends before that, the next one repeats the whole step,
  // and create replaces the half-finished record.
  const seed = (id: string, name: string, fill: () => void) => {
    if (store.get(seededKey(id))) return;
    sessions.create({ id, name, path });
    fill();
    store.set(seededKey(id), true);
  };

  for (const [id, { count, row }] of ready) {
    seed(id, `${count.toLocaleString('en')} records`, () => {
      // Rows count from 0: with 200 records, the last is row 199.
      const { createdAt } = row(count - 1);
      sessions.changeMetadata(id, { displayMode: 'full' });
      // Replaces the present time, which create has filled in, with the times of the first and
      // last row.
      sessions.set(id, {
        createdAt: row(0).createdAt,
        updatedAt: createdAt,
        lastUserMessageAt: createdAt,
      });
    });
  }
  if (hasEmptyConversation) {
    seed(EMPTY_SESSION_ID, 'A fresh start', () =>
      sessions.changeMetadata(EMPTY_SESSION_ID, { displayMode: 'full' }),
    );
  }
  seed(welcome.id, 'Welcome', () => {
    // A fixed id, so a repeated step doesn't append the welcome twice.
    const id = `${welcome.id}-1`;
    const text = agentRecord({ type: 'message', id, message: welcome.text });
    sessions.append(welcome.id, { id, role: 'assistant', text });
  });
}
