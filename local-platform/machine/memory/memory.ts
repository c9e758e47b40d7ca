/*
 * Keeps one `Memories` record per owner in the record store and holds no copy of it, so each call
 * works on what is stored at that moment. Lookups load a record through `#of`, and those that also
 * cover the shared memory go through `#places`. Changes build a new record and put it in place of
 * the old one. Page changes pass through `#write`, which logs an event in the same step.
 */
import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../../contract';
import type { Clock } from '../clock';
import { seedMemories } from './seed';

export type MemoryPage = {
  path: string;
  group: string;
  title: string;
  description?: string;
  /** The text of the page, in Markdown. */
  text: string;
  mtimeMs: number;
};

/** A change that the memory made by itself: it stored a note, or reorganised its pages in a dream. */
export type MemoryEvent = {
  id: string;
  kind: 'note' | 'dream';
  status: 'done' | 'failed';
  title: string;
  summary: string;
  body: string;
  /** The titles of the changed pages. */
  pages: string[];
  atMs: number;
};

export type MemoryProposal = {
  id: string;
  kind: string;
  status: 'pending' | 'accepted' | 'rejected';
  atMs: number;
  action: string;
  evidence: string;
  /** The change to the pages that accepting it makes. */
  writes?: Omit<MemoryPage, 'mtimeMs'>;
  removes?: string;
};

export type Memories = {
  pages: MemoryPage[];
  events: MemoryEvent[];
  proposals: MemoryProposal[];
  /** The user has seen all dreams up to this time. */
  seenAt: number;
};

/** The folder of a project. Null for the memory that all personas share. */
type Owner = string | null;
type Place = { owner: Owner; scope: 'private' | 'global' };

/**
 * Stands in for every owner without a record, so it must never be changed in place. Writers spread
 * it into a new object instead.
 */
const EMPTY: Memories = { pages: [], events: [], proposals: [], seenAt: 0 };
const SNIPPET_CHARS = 140;

const keyOf = (owner: Owner) => `machine/memory/${owner ?? ''}`;
const placeOf = (owner: Owner): Place => ({ owner, scope: owner === null ? 'global' : 'private' });

/** The memory of the personas: one that they all share, and one for each project. */
export class Memory {
  /**
   * Seeds an owner only while the store has no record for it. Without that check, each start would
   * overwrite the user's decisions and notes with the seed.
   */
  constructor(
    private readonly store: RecordStore,
    private readonly clock: Clock,
    home: string,
  ) {
    seedMemories(home, clock.now(), (owner, memories) => {
      if (!store.get(keyOf(owner))) store.set(keyOf(owner), memories);
    });
  }

  /** One group's pages from the offset on, or else the first pages of each group. */
  topics(owner: Owner, { group, offset = 0, limit }: { group?: string; offset?: number; limit: number }) {
    // Offset and limit count within each group, not over the whole list: with limit 3 and four
    // groups, up to 12 topics come back. The counts in `groups` ignore both, so a caller can tell
    // whether a group has more.
    const pages = this.#readable(owner);
    const names = [...new Set(pages.map((page) => page.group))];
    const ofGroup = (name: string) => pages.filter((page) => page.group === name);
    return {
      topics: (group === undefined ? names : [group]).flatMap((name) =>
        ofGroup(name)
          .slice(offset, offset + limit)
          .map(({ text: _, ...topic }) => topic),
      ),
      groups: names.map((name) => ({ group: name, count: ofGroup(name).length })),
    };
  }

  /** The page's text below its metadata. Null when the page no longer exists. */
  read(owner: Owner, path: string): string | null {
    const page = this.#of(owner).pages.find((other) => other.path === path);
    return page ? `---\ntitle: ${page.title}\ngroup: ${page.group}\n---\n\n${page.text}` : null;
  }

  /** The pages that contain all words of the query. */
  search(owner: Owner, query: string, limit: number) {
    // An empty query leaves no words, and `every` on an empty list is true, so it finds all
    // readable pages.
    const words = query.toLowerCase().split(/\s+/).filter(Boolean);
    const found = this.#readable(owner).filter(({ title, text }) => {
      const searched = `${title} ${text}`.toLowerCase();
      return words.every((word) => searched.includes(word));
    });
    return {
      results: found.slice(0, limit).map(({ text, description: _, ...hit }) => {
        const plain = text.replace(/[#*\n]+/g, ' ').trim();
        // Puts the first word near the middle of the snippet: found at 100, the snippet runs from
        // 70 characters before, 30, up to 170. A word that stands only in the title gives -1, and
        // `Math.max` then starts the snippet at 0.
        const at = Math.max(0, plain.toLowerCase().indexOf(words[0] ?? '') - SNIPPET_CHARS / 2);
        return { ...hit, snippet: plain.slice(at, at + SNIPPET_CHARS) };
      }),
      total: found.length,
      truncated: found.length > limit,
    };
  }

  activity(owner: Owner, sinceMs: number, limit: number) {
    return this.#places(owner)
      .flatMap(({ owner: place, scope }) => this.#of(place).events.map((event) => ({ ...event, scope })))
      .filter(({ atMs }) => atMs >= sinceMs)
      .sort((a, b) => b.atMs - a.atMs)
      .slice(0, limit);
  }

  proposals(owner: Owner, status: string) {
    return this.#of(owner)
      .proposals.filter((proposal) => proposal.status === status)
      .map(({ writes: _, removes: __, ...proposal }) => proposal);
  }

  decide(owner: Owner, id: string, decision: 'accept' | 'reject'): void {
    const memories = this.#of(owner);
    const proposal = memories.proposals.find((other) => other.id === id);
    // An unknown id ends here too, since the status of a missing proposal is undefined.
    if (proposal?.status !== 'pending') throw new OperationError('the proposal is no longer pending');
    const status = decision === 'accept' ? 'accepted' : 'rejected';
    const decided = {
      ...memories,
      proposals: memories.proposals.map((other) => (other === proposal ? { ...other, status } : other)),
    } satisfies Memories;
    // Must be stored before `#write` runs, because `#write` loads the record again and carries its
    // proposals over. Stored afterwards, `decided` would bring back the old pages and drop the new
    // event.
    this.store.set(keyOf(owner), decided);
    if (decision === 'reject') return;

    const { writes, removes, action, evidence } = proposal;
    const removed = memories.pages.find(({ path }) => path === removes);
    this.#write(owner, {
      page: writes,
      removes,
      event: {
        kind: 'dream',
        title: action,
        summary: evidence,
        body: writes?.text ?? '',
        pages: [writes?.title, removed?.title].flatMap((title) => title ?? []),
      },
    });
  }

  /** Stores something that the user said. */
  note(owner: Owner, text: string): void {
    const path = 'user/said.md';
    // The page is replaced as a whole, so the earlier lines must be carried over. Line breaks in
    // the new text become spaces to keep each note a single list item.
    const earlier = this.#of(owner).pages.find((page) => page.path === path)?.text ?? '';
    const page = {
      path,
      group: 'user',
      title: 'What you asked to remember',
      text: `${earlier}- ${text.replaceAll('\n', ' ')}\n`,
    };
    this.#write(owner, {
      page,
      event: { kind: 'note', title: text, summary: '', body: '', pages: [page.title] },
    });
  }

  /**
   * Only dreams count, and one failed unseen dream outweighs any number of good ones. An accepted
   * proposal is logged as a dream, so it too shows as 'new' until `markSeen` is called at that
   * time or later.
   */
  badge(owner: Owner): 'none' | 'new' | 'failed' {
    const { events, seenAt } = this.#of(owner);
    const unseen = events.filter(({ kind, atMs }) => kind === 'dream' && atMs > seenAt);
    if (unseen.length === 0) return 'none';
    return unseen.some(({ status }) => status === 'failed') ? 'failed' : 'new';
  }

  markSeen(owner: Owner): void {
    this.store.set(keyOf(owner), { ...this.#of(owner), seenAt: this.clock.now() });
  }

  #write(
    owner: Owner,
    change: {
      page?: Omit<MemoryPage, 'mtimeMs'>;
      removes?: string;
      event: Omit<MemoryEvent, 'id' | 'atMs' | 'status'>;
    },
  ): void {
    const { page, removes, event } = change;
    const memories = this.#of(owner);
    const atMs = this.clock.now();
    // Dropping the written path as well keeps paths unique: a rewritten page moves to the front
    // instead of appearing twice.
    const kept = memories.pages.filter(({ path }) => path !== removes && path !== page?.path);
    this.store.set(keyOf(owner), {
      ...memories,
      pages: page ? [{ ...page, mtimeMs: atMs }, ...kept] : kept,
      events: [{ ...event, id: randomUUID(), status: 'done', atMs }, ...memories.events],
    } satisfies Memories);
  }

  /** The pages of a project together with the shared ones. */
  #readable(owner: Owner) {
    return this.#places(owner).flatMap(({ owner: place, scope }) =>
      this.#of(place).pages.map((page) => ({ ...page, scope })),
    );
  }

  /**
   * The project comes before the shared memory, so its pages fill a search limit first. For the
   * shared memory itself there is one place, or its pages would be listed twice.
   */
  #places(owner: Owner): Place[] {
    return owner === null ? [placeOf(null)] : [placeOf(owner), placeOf(null)];
  }

  #of(owner: Owner): Memories {
    return this.store.get<Memories>(keyOf(owner)) ?? EMPTY;
  }
}
