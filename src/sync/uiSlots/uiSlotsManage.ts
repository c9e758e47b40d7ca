/** Changes an entry that the user has added to the app's interface, and says how that went. */
import { getCurrentLanguage } from '@/text';
import { kvMutate } from '../api/apiKv';
import { captureAccount } from '../server/captureAccount';
import { type ManageIntent, type ManageOutcome, type ManageWriter, runManage } from './manageDefinition';
import { useUiSlotsStore } from './uiSlotsStore';

export type OutcomeNote = {
  /** "retry" offers to make the same change again. */
  kind: 'ok' | 'info' | 'retry';
  text: string;
};

/** These screens have texts in two languages only. */
export function slotCopyInChinese(): boolean {
  return getCurrentLanguage().startsWith('zh');
}

export const accountKvWriter: ManageWriter = async (mutations) => {
  const answer = await kvMutate(mutations);
  if (answer.success) return { ok: true, results: answer.results };
  const conflicts = answer.errors.map(({ key, version, value }) => ({ key, version, value: value ?? null }));
  return { ok: false, conflicts };
};

/** The entries in the store change only once the change is written. */
export async function manageUserEntry(
  intent: ManageIntent,
  write: ManageWriter = accountKvWriter,
): Promise<ManageOutcome> {
  const isCurrent = captureAccount();
  const outcome = await runManage(useUiSlotsStore.getState().state, intent, write);
  if (outcome.status === 'done' && isCurrent()) useUiSlotsStore.getState().apply(outcome.changes);
  return outcome;
}

export function describeOutcome(outcome: ManageOutcome): OutcomeNote {
  const inChinese = slotCopyInChinese();
  switch (outcome.status) {
    case 'done':
      if (outcome.retried) {
        return {
          kind: 'ok',
          text: inChinese
            ? '已完成（已在他处的改动之上重新应用）'
            : 'Done (re-applied on top of changes made elsewhere)',
        };
      }
      return { kind: 'ok', text: inChinese ? '已完成' : 'Done' };
    case 'noop':
      return {
        kind: 'info',
        text: inChinese
          ? '该入口已不存在或已是目标状态'
          : 'The entry is already gone or in the requested state',
      };
    case 'conflict':
      return { kind: 'retry', text: notSavedText(outcome.reason) };
  }
}

export function notSavedText(reason: string): string {
  return slotCopyInChinese()
    ? `没有保存：${reason}。你的操作仍保留，可重试。`
    : `Not saved: ${reason}. Your action is kept — retry.`;
}
