/** Runs the user's actions, one at a time, and shows their failures. */
import { useState } from 'react';
import { useStore } from 'zustand';
import { createStore, type StoreApi } from 'zustand/vanilla';
import { topLayer } from '@/components/ui/layer/layerFocus';
import { isPartOfPage } from '@/components/ui/layer/neighbourFocus';
import { currentToast } from '@/components/ui/toast/toastPresenter';
import { keyId, type StateKey, useKeyedInstance } from '@/loading/useKeyedInstance';
import { Modal } from '@/modal/modalManager';
import { announce } from '@/platform/announce';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { PresentationFailure } from '@/text/presentationFailure';
import { asError, failureText } from '@/utils/errorText';
import { refusalOf } from '@/utils/refusalOf';
import { isMachineOfflineError, isUnansweredChange, rpcErrorKind } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';

export type ActionOptions<Answer> = {
  /** Whatever follows a success, such as a reload. The action stays busy until it has settled. */
  onDone?: (answer: Exclude<Answer, { success: false }>) => unknown;
  /** The title of the alert that shows a failure. */
  failureTitle?: string;
  /** Its text, where the failure's own helps no user. It never stands for a lost answer, which is no failure. */
  failureMessage?: string;
  /** Replaces that alert, for a screen that shows the failure in place. `words` is a text to show there. */
  onFailure?: (error: unknown, words: string) => void;
};

export type Action = {
  /**
   * Resolves with whether the operation was done, and never rejects. While another one runs it does nothing.
   * `operation` must return the answer, or a refusal would pass for done: what comes after it belongs in `onDone`.
   *
   *     run(() => machineDeleteScheduledTask(machineId, id), { row: id, onDone: () => tasks.reload() });
   */
  run: <Answer>(
    operation: () => Promise<Answer>,
    options?: ActionOptions<Answer> & { row?: string },
  ) => Promise<boolean>;
  /** Whether anything runs. */
  busy: boolean;
  isBusy: (row: string) => boolean;
};

export function useAction({
  name,
  key,
  parallelRows = false,
}: {
  /**
   * Needed where a second run would do harm, as with a payment. Who leaves the page and comes back then finds the action
   * still busy, as does every other view that uses the name.
   */
  name?: string;
  /** What the rows belong to, such as a machine's id. Each key has busy marks of its own. */
  key?: StateKey | null;
  /** Lets different rows run side by side; each row still runs one action at a time. */
  parallelRows?: boolean;
} = {}): Action {
  const [own] = useState(createRunning);
  const running = name === undefined ? own : runningOf(name);
  const owner = keyId(key);
  const run = useKeyedInstance([name, owner], () => createRun(running, owner, parallelRows));
  const actions = useStore(running).filter((action) => action.owner === owner);
  return { run, busy: actions.length > 0, isBusy: (row) => actions.some((action) => action.row === row) };
}

/** Actions of all keys are kept together, since one may outlast a visit to another key. */
type Running = { owner: string; row: string | undefined };

const createRunning = () => createStore<readonly Running[]>(() => []);

/** What runs under each name, whether or not a view shows it. */
const namedRunning = new Map<string, StoreApi<readonly Running[]>>();

function runningOf(name: string): StoreApi<readonly Running[]> {
  const running = namedRunning.get(name) ?? createRunning();
  namedRunning.set(name, running);
  return running;
}

function createRun(
  running: StoreApi<readonly Running[]>,
  owner: string,
  parallelRows: boolean,
): Action['run'] {
  return async (operation, { row, ...options } = {}) => {
    // A store is written at once, so a second press is refused even before the first has been rendered.
    const others = running.getState();
    if (others.some((other) => other.owner === owner && (!parallelRows || other.row === row))) return false;
    const action = { owner, row };
    running.setState([...others, action], true);
    try {
      return await runAction(operation, options);
    } finally {
      running.setState((current) => current.filter((other) => other !== action), true);
    }
  };
}

/** `run` without a busy mark. A rejection and an answer with `success: false` are both shown, also after the screen has closed. */
export async function runAction<Answer>(
  operation: () => Promise<Answer>,
  { onDone, failureTitle, failureMessage, onFailure }: ActionOptions<Answer> = {},
): Promise<boolean> {
  let isDone = false;
  const pressed = typeof document === 'undefined' ? null : document.activeElement;
  try {
    const answer = await operation();
    assertAccepted(answer);
    isDone = true;
    await onDone?.(answer);
    if (pressed) setTimeout(tellIfGone, GONE_AFTER_MS, pressed);
  } catch (error) {
    // Only the kind: machines and vendors may quote what they refuse, such as a key that was typed.
    frontendLog(`[action] failed: ${rpcErrorKind(error) ?? asError(error).name}`, 'warn');
    const words = failureWords(error);
    // `Modal.alert` explains a connection failure itself, and quotes its text. For an offline machine that is only an
    // id, which helps no user.
    const message = isMachineOfflineError(error) ? words : failureText(error);
    // A failure of `onDone` must not be shown as a failure of the operation.
    if (isDone) Modal.alert(t('common.error'), message);
    else if (onFailure) onFailure(error, words);
    else {
      const own = isUnansweredChange(error) ? undefined : failureMessage;
      Modal.alert(failureTitle ?? t('common.error'), own ?? message);
    }
  }
  return isDone;
}

/** For an operation that resolves with false where it was refused. */
export function runEdit(operation: () => Promise<boolean>): Promise<boolean> {
  return runAction(async () => {
    if ((await operation()) === false) throw new PresentationFailure('i18nLive.operationFailed');
  });
}

/** By then, what has been deleted is off the screen, and a new page or a toast on it. A busy device takes longer. */
const GONE_AFTER_MS = 300;
const GONE_CHECKS = 5;

/**
 * A row that is deleted or archived disappears with its buttons, as the dialog does that asked. Nothing is left that would
 * tell users of a screen reader that it worked.
 */
function tellIfGone(pressed: Element, checksLeft = GONE_CHECKS - 1): void {
  if (pressed.isConnected) {
    if (checksLeft > 0) setTimeout(tellIfGone, GONE_AFTER_MS, pressed, checksLeft - 1);
    return;
  }
  const isTold = isPartOfPage(pressed) || currentToast() || topLayer();
  if (!isTold) announce(t('i18nFinal.done'));
}

function assertAccepted<Answer>(answer: Answer): asserts answer is Exclude<Answer, { success: false }> {
  const refusal = refusalOf(answer);
  if (refusal) throw refusal;
}
