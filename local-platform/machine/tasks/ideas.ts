/*
 * Keeps the ideas of each owner as one array in the record store and records decisions on them.
 * The first construction on a store puts in the starting ideas. After that `propose` adds ideas
 * and `decide` changes them, and both write through `#keep`. The class holds no copy of its own,
 * so each call reads the stored array again.
 */
import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../../contract';

export type IdeaDecision = 'accepted' | 'deferred' | 'rejected';

export type Idea = {
  id: string;
  /** The persona that proposes the idea. */
  ownerId: string;
  /** Rises with each change. */
  revision: number;
  title: string;
  rationale: string;
  minimalAction: string;
  status: 'proposed' | IdeaDecision;
  originSessionId: string;
  checkpoint: string;
};

/**
 * What the proposer supplies. `propose` itself sets the id, status and first revision.
 */
export type NewIdea = Pick<Idea, 'title' | 'rationale' | 'minimalAction'>;

/** Each first step contains a word that the agent understands, so that an accepted idea can be sent to it. */
const FIRST_IDEAS: (NewIdea & Pick<Idea, 'id' | 'ownerId' | 'originSessionId'>)[] = [
  {
    id: 'clover-rain-barrel',
    ownerId: 'clover',
    originSessionId: 'clover-watering',
    title: 'Water the beds with rain from the roof',
    rationale:
      'All beds together need 36 litres a week. The shed roof gives that much in a single shower, and most of it runs into the meadow.',
    minimalAction: 'Make a plan for a barrel behind the shed.',
  },
  {
    id: 'clover-frost-watch',
    ownerId: 'clover',
    originSessionId: 'clover-main',
    title: 'Cover the tomatoes before the first frost',
    rationale: 'Last year the frost came overnight, and half of the plants were lost.',
    minimalAction: 'Remind me to look for the fleece.',
  },
  {
    id: 'clover-swap',
    ownerId: 'clover',
    originSessionId: 'clover-beans',
    title: 'Swap the spare beans for other seeds',
    rationale:
      'There are more beans in the drawer than the beds can take, and the library holds a seed swap.',
    minimalAction: '',
  },
  {
    id: 'first-morning-report',
    ownerId: 'default',
    originSessionId: 'welcome',
    title: 'Begin the day with a short report',
    rationale: 'A few lines in the morning would save you from looking through all conversations.',
    minimalAction: 'Remind me in a minute, so that I see how it looks.',
  },
];

const SEEDED_KEY = 'machine/seeded/ideas';
const keyOf = (ownerId: string) => `machine/ideas/${ownerId}`;

/** The ideas that personas propose, with the user's decisions. */
export class Ideas {
  constructor(private readonly store: RecordStore) {
    // A flag of its own marks the seeding, so the starting ideas are written once per store,
    // whatever becomes of the lists later.
    if (store.get(SEEDED_KEY)) return;
    store.set(SEEDED_KEY, true);
    // `#keep` puts each new idea first, so the stored order is the reverse of the array above:
    // `clover-swap` ends up ahead of `clover-rain-barrel`.
    for (const idea of FIRST_IDEAS) this.#keep({ ...idea, status: 'proposed', revision: 1, checkpoint: '1' });
  }

  list(ownerId: string): Idea[] {
    return this.store.get<Idea[]>(keyOf(ownerId)) ?? [];
  }

  propose(ownerId: string, originSessionId: string, idea: NewIdea): void {
    const id = randomUUID();
    this.#keep({ ...idea, id, ownerId, originSessionId, status: 'proposed', revision: 1, checkpoint: '1' });
  }

  /** Refuses a decision on an idea that has changed since the user saw it. */
  decide(ownerId: string, ideaId: string, expectedRevision: number, decision: IdeaDecision): Idea {
    // The search covers this owner's list alone, so another persona's idea id counts as gone.
    const idea = this.list(ownerId).find(({ id }) => id === ideaId);
    if (!idea) throw new OperationError('This idea is gone');
    if (idea.revision !== expectedRevision) throw new OperationError('This idea has changed since');
    // Raising the revision is what makes a repeated request fail: after 1 becomes 2, a second
    // decision that expects 1 is refused. The status isn't checked, so a caller that names
    // revision 2 can still change the decision.
    const decided = { ...idea, status: decision, revision: idea.revision + 1 };
    this.#keep(decided);
    return decided;
  }

  /** Replaces the idea, or puts a new one first. */
  #keep(idea: Idea): void {
    const ideas = this.list(idea.ownerId);
    // The id decides between adding and replacing. A replaced idea keeps its place in the list.
    const isNew = !ideas.some(({ id }) => id === idea.id);
    this.store.set(
      keyOf(idea.ownerId),
      isNew ? [idea, ...ideas] : ideas.map((kept) => (kept.id === idea.id ? idea : kept)),
    );
  }
}
