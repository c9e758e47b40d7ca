/** Agents on other computers, to which this one delegates tasks over the A2A protocol. */
import { z } from 'zod';
import { type Operations, operation } from './operation';

/**
 * The card describes the agent to whoever discovers it; `answer` makes the finished reply to a
 * task on the spot, without a network request.
 */
type Neighbour = { card: object; answer: (task: string) => object };

const NEIGHBOURS = new Map<string, Neighbour>([
  [
    'http://127.0.0.1:8090',
    {
      card: {
        name: 'Weather station',
        description: 'Knows the weather over the garden, and what it does to the beds.',
        version: '1.4.0',
        skills: [{ id: 'forecast' }, { id: 'frost' }],
      },
      answer: (task) => ({
        status: 'completed',
        artifacts: [{ text: `“${task}”: four degrees tonight, and no frost.` }, { celsius: 4, frost: false }],
      }),
    },
  ],
  [
    'http://127.0.0.1:8091',
    {
      card: { name: 'Seed library', description: 'Lends seeds to the gardens around.' },
      // Ignores the task and asks back, so that a caller also meets a reply that isn't completed.
      answer: () => ({ status: 'input-required', artifacts: [{ text: 'How many beds do you have?' }] }),
    },
  ],
]);

const atAddress = (url: string) => NEIGHBOURS.get(url.replace(/\/$/, ''));
const nobody = (url: string) => ({ success: false, error: `No agent answers at ${url}.` });

export const agentsElsewhereOperations = (): Operations => ({
  'a2a-discover': operation(z.object({ url: z.string() }), ({ url }) => {
    const agent = atAddress(url);
    return agent ? { success: true, card: agent.card } : nobody(url);
  }),

  'a2a-call': operation(z.object({ url: z.string(), text: z.string() }), ({ url, text }) => {
    const agent = atAddress(url);
    return agent ? { success: true, task: agent.answer(text) } : nobody(url);
  }),
});
