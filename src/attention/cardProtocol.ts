/** How the app speaks to a machine about its cards. */

import { z } from 'zod';
import { type RpcTarget, rpcCall } from '@/rpc/client';
import type { RpcParams } from '@/sync/socket/localHost';
import { storage } from '@/sync/store/storage';
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { readRows } from '@/utils/lenient';
import { isMissingMethodError, refusalError, rpcErrorKind } from '@/utils/rpcError';

export const CARDS_CAPABILITY = 'yoq.cards.v1';
export const CARDS_LATER_FEATURE = 'cards.later';
export const CARDS_HANDOFF_FEATURE = 'cards.handoff';
/** How long a view says that a card was already handled elsewhere. */
export const CARD_GONE_NOTICE_MS = 4000;

const CARD_GONE =
  /no longer pending|is not pending|only pending cards can be answered|already (answered|withdrawn|resolved|handled|invalidated|expired)/i;
const REQUEST_GONE = /(question|prompt|request) not found|no longer pending|already (answered|accepted)/i;

export function dockTarget(machineId: string | null | undefined): RpcTarget {
  return machineId && machineId !== storage.getState().localMachineId ? { machineId } : 'local';
}

/** Fails when the machine refuses, with its reason or else with the fallback. */
export async function callCardMethod(
  method: string,
  params: RpcParams,
  target: RpcTarget,
  fallback = 'Card RPC failed',
): Promise<unknown> {
  const answer = await rpcCall(method, params, target);
  if (!isJsonObject(answer) || !('success' in answer)) return answer;
  if (answer.success === true) return answer.data;
  throw refusalError((typeof answer.error === 'string' && answer.error) || fallback);
}

/** Resolves to an empty list for a machine without the protocol, and fails when the machine can't be reached. */
export async function fetchCardFeatures(target: RpcTarget): Promise<string[]> {
  try {
    const answer = await callCardMethod('card-capabilities', {}, target);
    if (!isJsonObject(answer)) throw new Error('Invalid card-capabilities response');
    return answer.capability === CARDS_CAPABILITY ? readRows(answer.features, z.string()) : [];
  } catch (error) {
    if (lacksCardProtocol(error)) return [];
    throw error;
  }
}

/** Whether a machine has refused "card-capabilities" because it doesn't know the method. */
export function lacksCardProtocol(error: unknown): boolean {
  return isMissingMethodError(error) && errorText(error).includes('card-capabilities');
}

/** Whether the machine has no such card. A method that is not found says nothing about the card. */
export function isCardMissingError(error: unknown): boolean {
  return rpcErrorKind(error) === 'refused' && /not found/i.test(errorText(error));
}

export function isCardGoneError(error: unknown): boolean {
  return CARD_GONE.test(errorText(error));
}

/**
 * Like `isCardGoneError`, for questions, secrets and permissions without a card: their machine forgets them once they
 * have ended.
 */
export function isRequestGoneError(error: unknown): boolean {
  return REQUEST_GONE.test(errorText(error));
}
