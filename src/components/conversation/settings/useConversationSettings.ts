/** What a conversation runs with, and its changes while it runs. */
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { EffortLevel } from '@/sync/models/effortLevels';
import { saveLastSelectedModelId } from '@/sync/models/lastSelectedModel';
import { type ModelList, machineListModels } from '@/sync/ops/models';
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
import { useSessionRuntimeControls } from '../controls/useSessionRuntimeControls';
import { type SettingsView, settingsView } from '../detail/settingsView';

const NO_MODELS: ModelList = { models: [], defaultModelId: 'default' };

export function useConversationSettings(
  sessionId: string,
  machineId: string | undefined,
  wobba: WobbaRecord | null,
) {
  const session = useSession(sessionId);
  const controls = useSessionRuntimeControls(sessionId);
  const catalogue = useKeyedLoad(machineId, machineListModels);
  const { models, defaultModelId } = catalogue.data ?? NO_MODELS;
  const current = settingsView({
    session: { ...session, modelId: session?.metadata?.modelId },
    wobba,
    defaultModelId,
  });
  const model = models.find(({ id }) => id === current.modelId);
  const { run, isBusy } = useAction({ key: sessionId, parallelRows: true });

  const failureTitle = t('i18nWobba.changeFailed');
  const refreshPersona = () => {
    // It tells what the persona's next conversation begins with, too. The list from before stays where it can't be read.
    if (wobba && machineId) refreshWobbas(machineId).catch(() => {});
  };
  const applyModel = (row: 'model' | 'effort', modelId: string, effort: string) => {
    const apply = async () => {
      const { model: control } = controls;
      const fastMode = session?.fastMode ?? false;
      assertOutcome(
        await sessionApplyRuntimeModelChange(sessionId, machineId, modelId, effort, control, fastMode),
        ['applied', 'restart_required'],
        t('i18nWobba.cannotChangeModel'),
      );
    };
    const keep = () => {
      // Another effort chooses no model, and must not put an older one before a newer default.
      if (machineId && row === 'model') saveLastSelectedModelId(machineId, modelId);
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
    /** Settles when the conversation has the model, or the user knows why not. */
    chooseModel: async (modelId: string) => {
      if (modelId === current.modelId) return;
      const levels = wobbaEffortLevels(models.find(({ id }) => id === modelId));
      await applyModel('model', modelId, effortForModel(current.effort, levels));
    },
    chooseEffort: (effort: EffortLevel) => {
      if (effort !== current.effort) void applyModel('effort', current.modelId, effort);
    },
    choosePermission: (mode: SettingsView['permission']) => {
      if (mode === current.permission) return;
      const apply = async () =>
        // A restart drops the chosen mode, so that nothing but "applied" is a success.
        assertOutcome(
          await sessionApplyPermissionModeChange(sessionId, mode, controls.permissionMode),
          ['applied'],
          t('i18nWobba.cannotChangePermission'),
        );
      void run(apply, { row: 'permission', failureTitle, onDone: refreshPersona });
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
