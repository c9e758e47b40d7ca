/** The settings with which a conversation runs, and the functions that change them. */
import { useState } from 'react';
import { runAction, useAction } from '@/hooks/useAction';
import { useMachineModels } from '@/hooks/useMachineModels';
import type { EffortLevel } from '@/sync/models/effortLevels';
import { saveLastSelectedModelId } from '@/sync/models/lastSelectedModel';
import {
  type RuntimeControlResult,
  sessionApplyPermissionModeChange,
  sessionApplyRuntimeModelChange,
} from '@/sync/ops/runtimeControls';
import { effortForModel, wobbaEffortLevels } from '@/sync/personas/activity/wobbaSettingsView';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useSession } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { readRuntimeControls } from '../controls/useSessionRuntimeControls';
import { type SettingsView, settingsView } from '../detail/settingsView';

export function useConversationSettings(
  sessionId: string,
  machineId: string | undefined,
  wobba: WobbaRecord | null,
) {
  const session = useSession(sessionId);
  const { load: catalogue, list } = useMachineModels(machineId);
  const { models, defaultModelId } = list;
  const current = settingsView({
    session: { ...session, modelId: session?.metadata?.modelId },
    wobba,
    defaultModelId,
  });
  const model = models.find(({ id }) => id === current.modelId);
  const { run, isBusy } = useAction({ key: sessionId, parallelRows: true });
  const [openChoices, countChoices] = useState(0);

  const failureTitle = t('i18nWobba.changeFailed');
  const refreshPersona = () => {
    // The persona's record also has the settings for its next conversation. If it can't be reloaded, the old one stays.
    if (wobba && machineId) refreshWobbas(machineId).catch(() => {});
  };
  const applyModel = (row: 'model' | 'effort', modelId: string, effort: string) => {
    const apply = async () => {
      const { model: control } = await readRuntimeControls(sessionId);
      const fastMode = session?.fastMode ?? false;
      assertOutcome(
        await sessionApplyRuntimeModelChange(sessionId, machineId, modelId, effort, control, fastMode),
        ['applied', 'restart_required'],
        t('i18nWobba.cannotChangeModel'),
      );
    };
    const keep = () => {
      if (machineId) saveLastSelectedModelId(machineId, modelId);
      refreshPersona();
    };
    return run(apply, { row, failureTitle, onDone: keep });
  };

  return {
    catalogue,
    current,
    model,
    effortLevels: wobbaEffortLevels(model),
    isBusy,
    isChangingPermission: openChoices > 0,
    /** Resolves with whether the conversation uses the model. An error has been shown by then. */
    chooseModel: async (modelId: string) => {
      if (modelId === current.modelId) return true;
      const levels = wobbaEffortLevels(models.find(({ id }) => id === modelId));
      return applyModel('model', modelId, effortForModel(current.effort, levels));
    },
    chooseEffort: (effort: EffortLevel) => {
      if (effort !== current.effort) void applyModel('effort', current.modelId, effort);
    },
    /** Doesn't wait for the answer to an earlier choice, which may have been a mistake. */
    choosePermission: (mode: SettingsView['permission']) => {
      if (mode === current.permission && openChoices === 0) return;
      const apply = async () => {
        const { permissionMode } = await readRuntimeControls(sessionId);
        // Only "applied" is a success, since a restart would drop the chosen mode.
        assertOutcome(
          await sessionApplyPermissionModeChange(sessionId, mode, permissionMode),
          ['applied'],
          t('i18nWobba.cannotChangePermission'),
        );
      };
      countChoices((count) => count + 1);
      void runAction(apply, { failureTitle, onDone: refreshPersona }).then(() =>
        countChoices((count) => count - 1),
      );
    },
  };
}

function assertOutcome(
  { outcome, message }: RuntimeControlResult,
  accepted: readonly RuntimeControlResult['outcome'][],
  fallback: string,
): void {
  if (!accepted.includes(outcome)) throw new Error(message || fallback);
}
