/**
 * The surfaces of a conversation, computed from its fences and from the user's changes.
 *
 * The blocks of a conversation are rendered in any order: the newest first, older ones once their page is loaded, and
 * the same one repeatedly. So the store remembers each fence with its place in the conversation. A known fence changes
 * nothing, and a fence after all others is simply applied. When a fence is inserted, changed or removed, its surfaces
 * are computed again from all their fences in order, and keep the user's changes.
 */
import { createKeyedListeners } from '@/utils/listeners';
import type { A2uiMessage } from './a2uiMessages';
import { getByPointer, resolveDataPointer } from './dataPointer';
import {
  type A2uiSurface,
  applyToSurface,
  type RpcStatus,
  rebasedSurface,
  surfaceIdOf,
  withData,
} from './surfaceRule';

const MAX_SESSION_STORES = 64;
const DEFAULT_SESSION = '__default__';

/** Places are compared number by number. When two are equal, the fence that was added later comes second. */
export type FencePlace = readonly number[];

/** The author that may change what others have made. */
const AGENT = 'agent';

export type A2uiFence = {
  /** The agent, or the MCP server whose tool has answered. Missing for a text that anybody may have written. */
  author?: string;
  /** Undefined while the message is still being streamed. */
  messageId?: string;
  place: FencePlace;
  text: string;
  /** False while the text may still grow. */
  isFinal: boolean;
  messages: readonly A2uiMessage[];
};

export type A2uiSurfaceStore = ReturnType<typeof createA2uiSurfaceStore>;

export function createA2uiSurfaceStore() {
  const surfaces = new Map<string, A2uiSurface>();
  /** The surfaces without the user's changes. */
  const fromFences = new Map<string, A2uiSurface>();
  /** Who has made each surface. */
  const makers = new Map<string, string | undefined>();
  let fences: readonly A2uiFence[] = [];
  const listeners = createKeyedListeners<string, [surface: A2uiSurface | undefined]>('a2ui surface');

  const show = (surfaceId: string, surface: A2uiSurface | undefined) => {
    if (surface === surfaces.get(surfaceId)) return;
    put(surfaces, surfaceId, surface);
    listeners.emit(surfaceId, surface);
  };

  const applyMessage = (message: A2uiMessage) => {
    const surfaceId = surfaceIdOf(message);
    show(surfaceId, applyToSurface(surfaces.get(surfaceId), message));
  };

  const setFences = (next: readonly A2uiFence[], changed: readonly A2uiFence[]) => {
    const previous = fences;
    fences = next;
    for (const surfaceId of new Set(changed.flatMap(({ messages }) => messages.map(surfaceIdOf)))) {
      const { messages: before } = messagesFor(previous, surfaceId);
      const { messages: after, maker } = messagesFor(next, surfaceId);
      if (after.length > 0) makers.set(surfaceId, maker);
      else makers.delete(surfaceId);
      const previousSurface = fromFences.get(surfaceId);
      if (before.every((message, index) => message === after[index])) {
        const added = after.slice(before.length);
        put(fromFences, surfaceId, applyAll(previousSurface, added));
        show(surfaceId, applyAll(surfaces.get(surfaceId), added));
      } else {
        const nextSurface = applyAll(undefined, after);
        put(fromFences, surfaceId, nextSurface);
        show(surfaceId, rebasedSurface(previousSurface, surfaces.get(surfaceId), nextSurface));
      }
    }
  };

  return {
    /** Applies a change that doesn't come from a fence: the user's own, or the result of an action. */
    applyMessage,
    applyMessages: (messages: readonly A2uiMessage[]) => messages.forEach(applyMessage),

    /** Adds the fence of a block. It may be known already, have grown, or belong to a stored message by now. */
    applyFence(fence: A2uiFence): void {
      const current = fences.find((known) => isSameFence(known, fence));
      const joined = current ? joinFences(current, fence) : fence;
      if (joined === current) return;
      setFences(insertByPlace(fences, current, joined), [joined]);
    },

    /** Undoes the changes of fences that are no longer in the conversation. */
    dropFences(isGone: (fence: A2uiFence) => boolean): void {
      const gone = new Set(fences.filter(isGone));
      if (gone.size > 0)
        setFences(
          fences.filter((fence) => !gone.has(fence)),
          [...gone],
        );
    },

    getSurface: (surfaceId: string): A2uiSurface | undefined => surfaces.get(surfaceId),

    isDeleted: (surfaceId: string): boolean => makers.has(surfaceId) && !surfaces.has(surfaceId),

    /** The surface as its messages have made it, without the user's changes. */
    getWritten: (surfaceId: string): A2uiSurface | undefined => fromFences.get(surfaceId),

    /** Whether the author's messages for the surface are applied. */
    mayChange: (surfaceId: string, author: string | undefined): boolean =>
      author === AGENT || !makers.has(surfaceId) || makers.get(surfaceId) === author,

    /** Writes the value of a control that is bound to a path. */
    setAtPointer(surfaceId: string, path: string, value: unknown, scopePath = ''): void {
      const surface = surfaces.get(surfaceId);
      if (!surface) return;
      const pointer = resolveDataPointer(path, scopePath);
      if (Object.is(getByPointer(surface.dataModel, pointer), value)) return;
      const dataModel = withData(surface, pointer, value, false);
      if (dataModel === surface.dataModel) return;
      show(surfaceId, { ...surface, dataModel, revision: surface.revision + 1 });
    },

    noteRpcStatus(surfaceId: string, lastRpcMeta: RpcStatus): void {
      const surface = surfaces.get(surfaceId);
      if (surface) show(surfaceId, { ...surface, lastRpcMeta, revision: surface.revision + 1 });
    },

    /** The listener gets the new surface, or undefined when it was deleted. */
    subscribe: listeners.subscribe,

    listSurfaceIds: (): string[] => [...surfaces.keys()],
  };
}

function put<T>(map: Map<string, T>, key: string, value: T | undefined): void {
  if (value === undefined) map.delete(key);
  else map.set(key, value);
}

/**
 * The messages that make up the surface, and who has made it. A tool may relay what a website wrote, so the agent alone
 * changes the surfaces of others, and takes over those that it makes anew. Deleting a surface frees it for nobody else.
 */
function messagesFor(fences: readonly A2uiFence[], surfaceId: string) {
  const messages: A2uiMessage[] = [];
  let maker: string | undefined;
  for (const { author, messages: written } of fences) {
    for (const message of written) {
      if (surfaceIdOf(message) !== surfaceId) continue;
      const isFirst = messages.length === 0;
      if (!isFirst && author !== maker && author !== AGENT) continue;
      if (isFirst || 'createSurface' in message) maker = author;
      messages.push(message);
    }
  }
  return { messages, maker };
}

function applyAll(surface: A2uiSurface | undefined, messages: readonly A2uiMessage[]) {
  return messages.reduce<A2uiSurface | undefined>(
    (current, message) => applyToSurface(current, message),
    surface,
  );
}

/** A streamed fence has no message yet, and its text may be longer or shorter than the stored one's. */
function isSameFence(known: A2uiFence, fence: A2uiFence): boolean {
  if (known.author !== fence.author) return false;
  if (known.messageId && fence.messageId && known.messageId !== fence.messageId) return false;
  return (
    known.text === fence.text ||
    (!known.isFinal && fence.text.startsWith(known.text)) ||
    (!fence.isFinal && known.text.startsWith(fence.text))
  );
}

/**
 * Combines the longer text with the place of the stored message. Returns the known fence itself when the other adds
 * nothing.
 */
function joinFences(known: A2uiFence, fence: A2uiFence): A2uiFence {
  const isPlaced = known.messageId !== undefined || fence.messageId === undefined;
  const isLonger = !known.isFinal && (fence.isFinal || fence.text.length > known.text.length);
  if (isPlaced && !isLonger) return known;
  const { messageId, place } = isPlaced ? known : fence;
  if (!isLonger) return { ...known, messageId, place };
  // Messages that were read before keep their identity, so that only new ones are applied.
  const messages = [...known.messages, ...fence.messages.slice(known.messages.length)];
  return { ...fence, messageId, place, messages };
}

function insertByPlace(
  fences: readonly A2uiFence[],
  replaced: A2uiFence | undefined,
  added: A2uiFence,
): readonly A2uiFence[] {
  const others = fences.filter((fence) => fence !== replaced);
  const behind = others.findIndex(({ place }) => comparePlaces(place, added.place) > 0);
  return behind < 0 ? [...others, added] : [...others.slice(0, behind), added, ...others.slice(behind)];
}

function comparePlaces(a: FencePlace, b: FencePlace): number {
  const differing = a.findIndex((number, index) => number !== b[index]);
  return differing < 0 ? 0 : (a[differing] ?? 0) - (b[differing] ?? 0);
}

const sessionStores = new Map<string, A2uiSurfaceStore>();

/**
 * Returns the conversation's store. When there are too many stores, the oldest is removed; mounted blocks keep theirs.
 */
export function getSessionA2uiStore(sessionId?: string | null): A2uiSurfaceStore {
  const key = sessionId || DEFAULT_SESSION;
  const known = sessionStores.get(key);
  if (known) return known;
  const [oldest] = sessionStores.keys();
  if (oldest !== undefined && sessionStores.size >= MAX_SESSION_STORES) sessionStores.delete(oldest);
  const store = createA2uiSurfaceStore();
  sessionStores.set(key, store);
  return store;
}

const ownStores = new WeakMap<A2uiSurfaceStore, Map<string | undefined, A2uiSurfaceStore>>();

/**
 * Holds only what this author has made. Its surfaces show from here where somebody else's has the same id in the
 * conversation's store. The agent's never do.
 */
export function ownA2uiStore(store: A2uiSurfaceStore, author: string | undefined): A2uiSurfaceStore {
  if (author === AGENT) return store;
  const byAuthor = ownStores.get(store) ?? new Map<string | undefined, A2uiSurfaceStore>();
  ownStores.set(store, byAuthor);
  const own = byAuthor.get(author) ?? createA2uiSurfaceStore();
  byAuthor.set(author, own);
  return own;
}
