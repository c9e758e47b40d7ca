/** Reaches the machine of a request, and reads the request, with a few tries: a link often opens the app as it connects. */
import { type RpcTarget, rpcCall } from '@/rpc/client';
import { isMachineThisComputer } from '@/sync/daemonTransport';
import { t } from '@/text';
import { backoff } from '@/utils/backoff';
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { isTransientSocketFailure } from '@/utils/rpcError';
import type { DecisionCard } from './decisionCard';
import { loadDecisionCard } from './decisionLoads';
import type { InteractionTarget } from './interactionLinks';

const PROBE_PAUSES_MS = [700, 1400];
const READ_PAUSES_MS = [800, 1600];

/** Fails with the reason for which the machine can't be reached. */
export async function connectInteractionTarget({ machineId }: InteractionTarget): Promise<void> {
  const target: RpcTarget = (await isMachineThisComputer(machineId)) ? 'local' : { machineId };
  // After a call that has used up its time limit, another would only keep the user waiting.
  const isFinal = (error: unknown) =>
    !isTransientSocketFailure(error) || errorText(error).startsWith('RPC call timed out');
  const answer = await backoff(() => rpcCall('__rpc.hello', {}, target), isFinal, PROBE_PAUSES_MS);
  if (!isJsonObject(answer) || !Array.isArray(answer.capabilities)) {
    throw new Error(t('i18nFinal.interactionCapabilities'));
  }
}

/** Null when the machine has no such card. */
export async function readInteractionCard(
  machineId: string,
  requestId: string,
): Promise<DecisionCard | null> {
  const isMissing = (error: unknown) => /\bcard \S+ not found/.test(errorText(error));
  try {
    return await backoff(() => loadDecisionCard(requestId, machineId), isMissing, READ_PAUSES_MS);
  } catch (error) {
    if (isMissing(error)) return null;
    throw error;
  }
}
