/** A persona's conversation can be started afresh: it then goes on in a new segment that knows nothing of the old. */
import { errorText } from '@/utils/errorText';
import { routePath } from '@/utils/routePath';
import { isUnansweredChange } from '@/utils/rpcError';
import type { FreshStart } from '../ops/sessionSpawn';
import type { DaemonCapabilityStatus } from '../store/machineHooks';
import type { WobbaRecord } from './wobbaRecords';
import { sessionHref } from './wobbaRoutes';

export const CONVERSATION_START_FRESH_CAPABILITY = 'conversation.start-fresh.v1';

/**
 * `unchanged` means that the machine answered `empty`; the follow-up work has been done in that
 * case too.
 */
export type StartFreshOutcome = 'cancelled' | 'busy' | 'failed' | 'started' | 'unchanged';

export type StartFreshTexts = Record<
  'title' | 'body' | 'confirm' | 'cancel' | 'failedTitle' | 'errorBusy' | 'errorUnknown',
  string
>;

/**
 * The flow's side effects, handed in by the caller. They run in the order `confirm`, `start`,
 * `afterStart`; `alert` is called only when `start` rejects.
 */
export type StartFreshActions = {
  confirm(
    title: string,
    body: string,
    buttons: { confirmText: string; cancelText: string },
  ): Promise<boolean>;
  start(mainThreadId: string): Promise<FreshStart>;
  afterStart(result: FreshStart): Promise<void>;
  alert(title: string, message: string): void;
};

export function canStartFresh(
  wobba: Pick<WobbaRecord, 'mainThreadId'> | null | undefined,
  capability: DaemonCapabilityStatus,
): boolean {
  // An `unknown` capability counts as no. An empty main thread id does too, as `start` needs a
  // conversation to work on.
  return !!wobba?.mainThreadId && capability === 'supported';
}

export function isClearCommand(text: string | null | undefined): boolean {
  // The command has to be the whole message: ` /CLEAR` with a line break passes, `/clear all` is
  // ordinary text.
  return text?.trim().toLowerCase() === '/clear';
}

export function startFreshErrorKind(error: unknown): 'busy' | 'unknown' {
  // The code may stand anywhere in the text but only as a whole word, so `CONVERSATION_BUSYNESS`
  // is `unknown`.
  return /\bCONVERSATION_BUSY\b/.test(errorText(error)) ? 'busy' : 'unknown';
}

/**
 * Resolves only after `afterStart` is done, so a caller can rely on its effects. A rejected
 * `start` becomes an alert and an outcome, whereas a rejection from `confirm` or `afterStart`
 * reaches the caller.
 */
export async function confirmAndStartFresh(
  mainThreadId: string,
  texts: StartFreshTexts,
  { confirm, start, afterStart, alert }: StartFreshActions,
): Promise<StartFreshOutcome> {
  const buttons = { confirmText: texts.confirm, cancelText: texts.cancel };
  if (!(await confirm(texts.title, texts.body, buttons))) return 'cancelled';
  let result: FreshStart;
  try {
    result = await start(mainThreadId);
  } catch (error) {
    const isBusy = startFreshErrorKind(error) === 'busy';
    // An unanswered change keeps its own error text, and other failures get the general one. Busy
    // takes precedence over both.
    const reason = isUnansweredChange(error) ? errorText(error) : texts.errorUnknown;
    alert(texts.failedTitle, isBusy ? texts.errorBusy : reason);
    return isBusy ? 'busy' : 'failed';
  }
  await afterStart(result);
  return result.outcome === 'empty' ? 'unchanged' : 'started';
}

/** Only a screen that shows the old conversation by its own route has to move. */
export function routeAfterStartFresh(
  pathname: string,
  previousSessionId: string,
  newSessionId: string | null | undefined,
): string | null {
  if (!newSessionId || newSessionId === previousSessionId) return null;
  // The query is ignored and not carried over: `/session/old?machineId=m` leads to `/session/new`.
  // A thread route such as `/wobba/x/thread/old` stays where it is.
  return routePath(pathname) === sessionHref(previousSessionId) ? sessionHref(newSessionId) : null;
}

/** The caption under an earlier segment, by how the conversation went on after it. */
export function continuationDividerKey(kind: 'fresh' | undefined) {
  // Gives a translation key, not the text itself.
  return kind === 'fresh' ? 'thread.freshConversationDivider' : 'thread.continuationDivider';
}
