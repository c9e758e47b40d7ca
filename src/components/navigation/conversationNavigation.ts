/**
 * Decides which route shows a conversation. A phone shows all of them on its home, which selects one by a
 * parameter. A wide window shows those of the persona machine inside a persona's home, and all others on
 * pages of their own.
 */
import {
  lineageWobbaOf,
  threadOwnerOfTarget,
  wobbaById,
  wobbaOfConversation,
} from '@/sync/personas/wobbaLookup';
import {
  type OpenThreadRef,
  type ThreadsByWobba,
  type WobbaRecord,
  wobbaOwningMainSegment,
} from '@/sync/personas/wobbaRecords';
import { sessionHref, wobbaHomeHref } from '@/sync/personas/wobbaRoutes';
import type { StorageState } from '@/sync/store/types';
import { routePath } from '@/utils/routePath';

/** What the caller knows about the conversation. A persona without a thread stands for its main conversation. */
export type ConversationHints = {
  machineId?: string | null;
  wobbaId?: string | null;
  threadId?: string | null;
};

export type ConversationNavContext = ConversationHints & {
  wide: boolean;
  pathname: string | null;
  wobbaMode: boolean;
  wobbas: readonly WobbaRecord[];
  rootWobbaId: string | null;
  threadsByWobba: ThreadsByWobba;
  sessionsById: StorageState['sessions'];
  /** Whether the conversation runs on another machine than the personas. */
  otherMachine: boolean;
};

/** The router merges parameters, so `machineId` must always be present to replace the last one. */
type PhoneHomeParams = { session: string; machineId: string | undefined };

export type ConversationNavResult =
  | { action: 'none'; openThread?: OpenThreadRef }
  | { action: 'push'; href: string; openThread?: OpenThreadRef }
  | { action: 'dismissTo'; href: { pathname: '/'; params: PhoneHomeParams } }
  | { action: 'setParams'; params: PhoneHomeParams };

export type ConversationNavEffects = {
  selectHomeTab(): void;
  clearOpenThread(): void;
  setOpenThread(thread: OpenThreadRef): void;
  navigate(result: ConversationNavResult): void;
};

export function conversationNavigation(id: string, context: ConversationNavContext): ConversationNavResult {
  const { wobbas, rootWobbaId } = context;
  const path = routePath(context.pathname);
  const machineId = context.machineId?.trim() || undefined;
  const { owner, wobba } = findPersona(id, context);
  const isRoot = (home: WobbaRecord) => (rootWobbaId ? home.id === rootWobbaId : home.isDefault);

  if (!context.wide) {
    const session = owner?.threadId ?? (wobba && isRoot(wobba) ? '' : wobba?.mainThreadId || id);
    const params = { session, machineId };
    return path === '/'
      ? { action: 'setParams', params }
      : { action: 'dismissTo', href: { pathname: '/', params } };
  }

  const go = (href: string, openThread?: OpenThreadRef): ConversationNavResult => ({
    ...(routePath(href) === path ? { action: 'none' } : { action: 'push', href }),
    ...(openThread && { openThread }),
  });
  const homeOf = (wobbaId: string) => {
    const home = wobbaById(wobbas, wobbaId);
    return wobbaHomeHref({ id: wobbaId, isDefault: home !== null && isRoot(home) });
  };
  if (owner) return go(homeOf(owner.wobbaId), owner);
  if (wobba) return go(homeOf(wobba.id));
  const host = findHost(id, context);
  return host ? go(homeOf(host.id), { wobbaId: host.id, threadId: id }) : go(sessionHref(id, machineId));
}

export function openConversationWith(
  id: string,
  context: ConversationNavContext,
  effects: ConversationNavEffects,
): ConversationNavResult {
  const result = conversationNavigation(id, context);
  effects.selectHomeTab();
  if ('openThread' in result && result.openThread) effects.setOpenThread(result.openThread);
  else effects.clearOpenThread();
  effects.navigate(result);
  return result;
}

/**
 * Returns the conversation that will be on screen. The id may be an alias, a persona's id, or an earlier main
 * thread.
 */
export function shownConversationId(id: string, context: ConversationNavContext): string {
  const { owner, wobba } = findPersona(id, context);
  return owner?.threadId ?? (wobba?.mainThreadId || id);
}

/** Returns the thread with its persona, or the persona whose main conversation is requested. */
function findPersona(id: string, context: ConversationNavContext) {
  if (!context.wobbaMode) return { owner: null, wobba: null };
  const { wobbas, threadsByWobba, otherMachine } = context;
  const threadId = context.threadId?.trim();
  // The personas of two machines may have the same id.
  const wobbaId = otherMachine ? undefined : context.wobbaId?.trim();
  const owner = threadOwnerOfTarget(id, { wobbaId, threadId }, threadsByWobba);
  if (owner) return { owner, wobba: null };
  const wobba = otherMachine
    ? wobbaOwningMainSegment(wobbas, id)
    : (wobbaById(wobbas, wobbaId) ?? wobbaOfConversation(id, wobbas));
  return { owner, wobba };
}

/** Returns the persona whose home shows a conversation that belongs to no persona. */
function findHost(id: string, context: ConversationNavContext): WobbaRecord | undefined {
  const { wobbas, threadsByWobba, sessionsById } = context;
  if (!context.wobbaMode || context.otherMachine) return undefined;
  return (
    lineageWobbaOf(id, wobbas, threadsByWobba, sessionsById) ??
    wobbaById(wobbas, context.rootWobbaId) ??
    wobbas.find(({ isDefault }) => isDefault)
  );
}
