/** Creates a conversation in one call, and sends its first message if there is one. */

import { gateOnCriticalDisk } from '@/components/machines/disk/diskSoftGate';
import { resolveTargetMachineId } from '@/sync/machines/machineSelection';
import { machineSpawnNewSession } from '@/sync/ops/sessionSpawn';
import { withRecentMachinePath } from '@/sync/settings/accountSettings';
import { enginePort } from '@/sync/store/enginePort';
import { machinesInOrder } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import type { InitialGoal } from '@/sync/submissions/sendPayload';
import { sync } from '@/sync/sync';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import { failureText } from '@/utils/errorText';

export type QuickCreateInput = {
  /** The vendor of the agent. "norvo" is the platform's own. */
  vendor: string;
  prompt?: string;
  initialGoal?: InitialGoal;
  /** Defaults to the model that was used last. */
  modelId?: string;
  machineId?: string;
  /** The working directory. Defaults to that of plain chats. */
  path?: string;
  /** `confirmDisk` has asked already. */
  isDiskConfirmed?: boolean;
};

/** `cancelled` means that the user decided against it, so no error should show. */
export type QuickCreateResult =
  { ok: true; sessionId: string } | { ok: false; error: string; cancelled?: true };

/** Resolves with whether a conversation may be created although the machine's disk is nearly full. */
export const confirmDisk = (machineId?: string): Promise<boolean> =>
  gateOnCriticalDisk(chooseMachine(machineId));

/** Never rejects. If only the first message can't be sent, it shows so in the new conversation, from where it can be sent again. */
export async function quickCreateSession(input: QuickCreateInput): Promise<QuickCreateResult> {
  const machineId = chooseMachine(input.machineId);
  if (!machineId) return { ok: false, error: 'No machine available' };
  if (!input.isDiskConfirmed && !(await gateOnCriticalDisk(machineId)))
    return { ok: false, error: 'disk-clean-first', cancelled: true };
  try {
    return { ok: true, sessionId: await start(machineId, input) };
  } catch (error) {
    return { ok: false, error: failureText(error) };
  }
}

function chooseMachine(wantedId: string | undefined): string | undefined {
  const { machines, localSettings, localMachineId, settings } = storage.getState();
  return resolveTargetMachineId({
    machines: machinesInOrder(machines),
    explicitMachineId: wantedId && machines.has(wantedId) ? wantedId : null,
    selectedMachineIdFilter: localSettings.selectedMachineIdFilter,
    localMachineId,
    recentMachineIds: settings.recentMachinePaths.map(({ machineId }) => machineId),
  });
}

async function start(machineId: string, input: QuickCreateInput): Promise<string> {
  const { vendor, initialGoal, modelId } = input;
  const path = input.path || CHAT_WORKDIR;
  const { sessionId, errorMessage } = await machineSpawnNewSession({
    machineId,
    directory: path,
    approvedNewDirectoryCreation: true,
    agent: vendor,
    initialGoal,
    modelId,
    permissionMode: storage.getState().settings.lastUsedPermissionMode || undefined,
  });
  if (!sessionId) throw new Error(errorMessage || 'Session spawn failed');

  const { recentMachinePaths } = storage.getState().settings;
  enginePort.applySettings({
    recentMachinePaths: withRecentMachinePath(recentMachinePaths, { machineId, path }),
    lastUsedAgent: vendor,
  });
  enginePort.refreshSessions();

  const firstMessage = input.prompt?.trim() || initialGoal?.objective.trim();
  // It may have to wait for the machine, and the conversation opens all the same.
  if (firstMessage) void sync.sendMessage(sessionId, firstMessage).catch(() => {});
  return sessionId;
}
