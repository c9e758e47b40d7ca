/**
 * Keeps the place of a tap in the queue while the conversation of its card is looked up. This serves
 * notifications that name only a card.
 */
import { resolveCardPush } from '@/attention/cardPush';
import { Modal } from '@/modal';
import type { PushOpenPayload } from '@/sync/personas/pushOpen';
import { openWobba } from '@/sync/personas/wobbaRefresh';
import { wobbaMachineIdFromState } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { notePushTapped } from '@/sync/transcript/jumps/tailRestore';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

export const PUSH_CARD_SLOT_TIMEOUT_MS = 10_000;

export type PushTap = { payload: PushOpenPayload; cardId: string | null };

/**
 * Returns null if there is nothing to open or the lookup takes too long. Never rejects. The lookup waits for
 * `machinesKnown`: if the tap has started the app, the card's machine would otherwise seem to belong to
 * another account.
 */
export async function fillCardSlot(data: unknown, machinesKnown: Promise<unknown>): Promise<PushTap | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeUp = new Promise<null>((resolve) => {
    timer = setTimeout(() => {
      frontendLog(`[pushOpen] card push slot timed out after ${PUSH_CARD_SLOT_TIMEOUT_MS}ms`, 'warn');
      resolve(null);
    }, PUSH_CARD_SLOT_TIMEOUT_MS);
  });
  try {
    const tap = await Promise.race([machinesKnown.then(() => findConversation(data)), timeUp]);
    if (tap) notePushTapped(tap.payload.sessionId);
    return tap;
  } catch (error) {
    Modal.alert(t('i18nWobba.cardsSyncFailed'), failureText(error));
    return null;
  } finally {
    clearTimeout(timer);
  }
}

async function findConversation(data: unknown): Promise<PushTap | null> {
  const target = await resolveCardPush(data, [...storage.getState().machines.keys()]);
  if (!target) return null;
  if (target.kind !== 'report') {
    const { sessionId, machineId, cardId } = target;
    return { payload: { sessionId, machineId, type: 'card' }, cardId };
  }
  const machineId = target.machineId ?? wobbaMachineIdFromState(storage.getState());
  const sessionId = machineId && (await openWobba(machineId)).mainThreadId;
  return sessionId ? { payload: { sessionId, machineId, type: 'live-report' }, cardId: null } : null;
}
