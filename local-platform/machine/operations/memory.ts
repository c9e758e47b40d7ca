/** The methods of the memory plugin. */
import { z } from 'zod';
import type { Memory } from '../memory/memory';
import { type Operation, type Operations, operation } from './operation';

/**
 * activity turns its days into the start of a period with this: 7 days reach back 604,800,000 ms
 * from now.
 */
const DAY_MS = 86_400_000;

/** Without a folder, or in the shared scope, a request is about the memory that all personas share. */
const placeSchema = z.object({
  project_dir: z.string().optional(),
  scope: z.enum(['private', 'global']).optional(),
});

/**
 * Gives the folder whose memory a request means, or null for the shared memory. The scope 'global'
 * wins over a folder. The scope 'private' without a folder still gives null, so it doesn't select
 * a memory of its own.
 */
const ownerOf = ({ project_dir, scope }: z.infer<typeof placeSchema>) =>
  scope === 'global' ? null : (project_dir ?? null);

/**
 * A Map finds only the methods below by name, whereas a plain object would also answer to
 * inherited names such as 'constructor'.
 */
export const memoryMethods = (memory: Memory, now: () => number): ReadonlyMap<string, Operation> =>
  new Map(Object.entries(methodsOf(memory, now)));

/**
 * Apart from capabilities and remember, each method takes its own parameters out of the request
 * and leaves the rest as place, which ownerOf turns into the owner. now is called anew for each
 * activity request, so the period moves with the clock.
 */
const methodsOf = (memory: Memory, now: () => number): Operations => ({
  capabilities: operation(z.object({}), () => ({ profile: 1, search: 1 })),

  topics: operation(
    placeSchema.extend({
      group: z.string().optional(),
      offset: z.number().optional(),
      limit: z.number().default(1000),
    }),
    ({ group, offset, limit, ...place }) => memory.topics(ownerOf(place), { group, offset, limit }),
  ),

  read: operation(placeSchema.extend({ file_path: z.string() }), ({ file_path, ...place }) =>
    memory.read(ownerOf(place), file_path),
  ),

  search: operation(
    placeSchema.extend({ query: z.string(), limit: z.number() }),
    ({ query, limit, ...place }) => memory.search(ownerOf(place), query, limit),
  ),

  /** Remembers something from a reply. Without a folder, it goes into the shared memory. */
  remember: operation(
    z.object({ content: z.string(), project_dir: z.string().optional() }),
    ({ content, project_dir = null }) => memory.note(project_dir, content),
  ),

  activity: operation(
    placeSchema.extend({ days: z.number(), limit: z.number() }),
    ({ days, limit, ...place }) => ({
      items: memory.activity(ownerOf(place), now() - days * DAY_MS, limit),
    }),
  ),

  dream_proposals: operation(placeSchema.extend({ status: z.string() }), ({ status, ...place }) => ({
    proposals: memory.proposals(ownerOf(place), status),
  })),

  dream_proposal_decide: operation(
    placeSchema.extend({ id: z.string(), decision: z.enum(['accept', 'reject']) }),
    ({ id, decision, ...place }) => memory.decide(ownerOf(place), id, decision),
  ),

  dream_status: operation(placeSchema, (place) => ({ badge: memory.badge(ownerOf(place)) })),

  dream_mark_seen: operation(placeSchema, (place) => memory.markSeen(ownerOf(place))),
});
