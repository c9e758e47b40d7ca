/** The first todos of the ready-made account. */
import { randomUUID } from 'node:crypto';
import { writeKeyValues } from './routes/keyValues';
import type { Services } from './services';

const SEEDED_KEY = 'server/seeded/todos';
const HOUR_MS = 3_600_000;

/**
 * The order of `linked` matters, because each further session counts as linked an hour later.
 */
const OPEN: { title: string; linked?: [sessionId: string, title: string][] }[] = [
  { title: 'Water the tomatoes', linked: [['clover-watering', 'Work out the weekly watering']] },
  {
    title: 'Cook something with the beans',
    linked: [
      ['clover-beans', 'Collect recipes for beans'],
      ['clover-main', 'Clover'],
    ],
  },
  { title: 'Return the ladder to the neighbours' },
  {
    title: 'Ask at the garden centre whether the old apple tree can still be saved, and what that would cost',
  },
];
const DONE = ['Sharpen the spade'];

/** Runs only once, so that a deleted todo doesn't come back. */
export function seedTodos(services: Pick<Services, 'store' | 'pushes'>, userId: string, now: number): void {
  const { store } = services;
  // The flag belongs to the store and not to a user: once it is set, a call with another `userId`
  // adds nothing either.
  if (store.get(SEEDED_KEY)) return;
  store.set(SEEDED_KEY, true);
  // Far enough back that the times derived from it, an hour later at most, are still in the past.
  const createdAt = now - 30 * HOUR_MS;
  const record = (title: string, fields: object) => ({
    id: randomUUID(),
    title,
    createdAt,
    updatedAt: createdAt,
    ...fields,
  });
  // Links are keyed by session. For the beans, "clover-beans" is linked 30 hours before `now` and
  // "clover-main" 29 hours before.
  const open = OPEN.map(({ title, linked = [] }) =>
    record(title, {
      done: false,
      linkedSessions: Object.fromEntries(
        linked.map(([id, name], index) => [id, { title: name, linkedAt: createdAt + index * HOUR_MS }]),
      ),
    }),
  );
  const done = DONE.map((title) =>
    record(title, { done: true, completedAt: createdAt + HOUR_MS, linkedSessions: {} }),
  );
  const ids = (todos: { id: string }[]) => todos.map(({ id }) => id);
  writeKeyValues(services, userId, [
    ...[...open, ...done].map((todo) => ({ key: `todo.${todo.id}`, value: JSON.stringify(todo) })),
    {
      key: 'todo.index',
      value: JSON.stringify({ undoneOrder: ids(open), completedOrder: ids(done) }),
    },
  ]);
}
