/** Navigates to the target of a tapped notification. */
import { moveUser } from '@/components/navigation/backTrail';
import { markOpenThreadHandoff } from '@/components/navigation/openThreadHandoff';
import {
  conversationOpened,
  navigateSingular,
  type StackRouter,
} from '@/components/navigation/runConversationNav';
import { useWobbaTabStore } from '@/components/navigation/wobbaTabStore';
import type { PushOpenDecision } from '@/sync/personas/pushOpen';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { requestSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import { decodePathPart, routePath } from '@/utils/routePath';
import { frontendLog } from '@/utils/tauri';
import { phoneConversationHref } from '../home/phoneConversationHref';

export function runPushOpen(
  decision: PushOpenDecision,
  stack: StackRouter,
  wide: boolean,
  path: string,
  sessionId: string,
): void {
  frontendLog(`[pushOpen] decision ${JSON.stringify(decision)}`);
  // `decide` never resolves with this kind. The check narrows the type for `navigate`.
  if (decision.kind === 'wait') return;
  // Stands before the check for 'noop', so a conversation that is already on screen gets the
  // request too.
  requestSessionTailRestore(resolvePushTargetSessionId(decision, sessionId));
  if (decision.kind === 'noop') return;
  conversationOpened.emit();
  moveUser(() => navigate(decision, stack, wide, path));
}

/** Returns 'none' if the router didn't need to navigate. */
function navigate(
  decision: Exclude<PushOpenDecision, { kind: 'wait' | 'noop' }>,
  stack: StackRouter,
  wide: boolean,
  path: string,
): 'none' | 'navigate' {
  const { setOpenThread } = useWobbaStore.getState();
  const selectHomeTab = () => useWobbaTabStore.getState().setTab('home');
  // `path` is the location before the navigation, so this keeps its value while the stack changes
  // below.
  const atRoot = routePath(path) === '/';

  // On a phone, a conversation with such a link becomes parameters of the home route, and nothing
  // below this block runs. Wide screens skip it.
  const phoneLink = wide ? null : phoneConversationHref(decision.href, phoneSessionOfWobba);
  if (phoneLink) {
    setOpenThread(null);
    selectHomeTab();
    // `setParams` merges, and would otherwise keep the machine of the conversation before.
    if (atRoot) stack.setParams({ machineId: undefined, ...phoneLink.params });
    else stack.dismissTo(phoneLink);
    return 'navigate';
  }
  if (decision.kind === 'session') {
    navigateSingular(stack, decision.href);
    return 'navigate';
  }

  // Kept in a variable because the result needs it after `dismissAll` has emptied the stack.
  const isCovered = stack.canDismiss();
  if (isCovered) stack.dismissAll();
  // The default persona lives at the root. Any other gets its home pushed, and a thread that isn't
  // shown in place is pushed on top of that, so going back leads to the home.
  if (decision.isDefault) {
    if (!atRoot) stack.navigate('/');
    if (decision.kind === 'wobba-thread' || decision.selectHomeTab) selectHomeTab();
  } else {
    stack.push(decision.kind === 'wobba-home' ? decision.href : decision.homeHref);
  }

  if (decision.kind === 'wobba-home') {
    setOpenThread(null);
  } else if (decision.inPlace) {
    const thread = { wobbaId: decision.wobbaId, threadId: decision.threadId };
    setOpenThread(thread);
    markOpenThreadHandoff(thread);
  } else {
    stack.push(decision.href);
    return 'navigate';
  }
  // 'none' means that the default persona's home was already uncovered at the root, and at most
  // the tab or the thread has changed.
  return isCovered || !atRoot || !decision.isDefault ? 'navigate' : 'none';
}

/** Returns the conversation that is on screen after the navigation. */
export function resolvePushTargetSessionId(decision: PushOpenDecision, fallback: string): string {
  if (decision.kind === 'wobba-thread') return decision.threadId;
  if (decision.kind === 'session') {
    // Stops at a slash, query or fragment: `/session/a%20b?machineId=m` gives `a%20b`, which is
    // decoded to `a b`.
    const id = /^\/session\/([^/?#]+)/.exec(decision.href)?.[1];
    return id ? decodePathPart(id) : fallback;
  }
  // For 'noop' the tapped conversation is the one on screen.
  if (decision.kind !== 'wobba-home') return fallback;
  return wobbaById(useWobbaStore.getState().wobbas, decision.wobbaId)?.mainThreadId || fallback;
}

/** Without a conversation, the phone's home shows the default persona. */
function phoneSessionOfWobba(wobbaId: string): string {
  const wobba = wobbaById(useWobbaStore.getState().wobbas, wobbaId);
  // An unknown persona gives an empty text too, and so leads to the default one.
  return wobba && !wobba.isDefault ? wobba.mainThreadId : '';
}
