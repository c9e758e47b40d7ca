/** The model, the reasoning effort and the fast mode of a conversation, as the composer shows and changes them. */
import { onDemand } from '@/components/ui/onDemand';
import { currentMachineModels } from '@/hooks/useMachineModels';
import { Modal } from '@/modal';
import { saveLastSelectedModelId } from '@/sync/models/lastSelectedModel';
import type { ModelList } from '@/sync/ops/models';
import type { RuntimeControlCapability } from '@/sync/ops/runtimeControls';
import { storage } from '@/sync/store/storage';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { createKeyQueue } from '@/utils/keyQueue';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { showControlOutcome } from './controlOutcome';
import { resolveVisibleModelId, selectedSessionModel } from './sessionModelChoice';

const ProfilePickerModal = onDemand(async () => (await import('./ProfilePickerModal')).ProfilePickerModal);
const EffortPickerModal = onDemand(async () => (await import('./EffortPickerModal')).EffortPickerModal);
const WobbaModelPicker = onDemand(
  async () => (await import('@/components/models/WobbaModelPicker')).WobbaModelPicker,
);

const changes = createKeyQueue();

type RuntimeChoice = { modelId: string; effort: string; fastMode: boolean };

export function useSessionModelControls(
  session: Session,
  list: ModelList,
  { control, isCompact }: { control: RuntimeControlCapability; isCompact: boolean },
) {
  // The compiler skips a hook that calls no other hook. The model's chips would then render at every key.
  'use memo';
  const { id: sessionId, metadata, runtimeEffort, fastMode } = session;
  const { models, defaultModelId } = list;
  const machineId = metadata?.machineId;
  const modelId = resolveVisibleModelId(metadata?.modelId, list);
  const model = selectedSessionModel(modelId, metadata?.modelId, list);
  const efforts = model?.supportedReasoningEfforts ?? [];

  const change = (wanted: Partial<RuntimeChoice>) =>
    void changes
      .run(sessionId, () => applyRuntimeChoice(sessionId, wanted, control))
      .catch((error) =>
        showControlOutcome(t('i18nWobba.model'), { outcome: 'failed', message: failureText(error) }),
      );
  const chooseModel = () => {
    const props = { machineId, currentModelId: modelId, onSelect: (id: string) => change({ modelId: id }) };
    if (isCompact) Modal.show({ component: WobbaModelPicker, props });
    else {
      const description =
        control.outcome === 'restart_required' ? t('i18nWobba.restartDescription') : undefined;
      Modal.show({ component: ProfilePickerModal, props: { ...props, description } });
    }
  };
  const chooseEffort = () => {
    const onSelect = (effort: string) => change({ effort });
    const props = { value: runtimeEffort, availableLevels: efforts, onSelect };
    Modal.show({ component: EffortPickerModal, props });
  };

  const chosen = {
    selectedLlmProfileId: modelId,
    llmDefaultProfileId: defaultModelId,
    runtimeEffort,
    fastMode,
  };
  if (control.outcome === 'unsupported') return chosen;
  const hasFastMode = model?.supportsFastMode === true;
  return {
    ...chosen,
    llmProfiles: models,
    onLlmProfileChange: (id: string) => change({ modelId: id }),
    onModelPress: chooseModel,
    runtimeEffortLevels: efforts,
    // If a model only has its default effort, there is nothing to choose.
    onEffortPress: efforts.some((effort) => effort !== 'default') ? chooseEffort : undefined,
    fastModeSupported: hasFastMode,
    onFastModeChange: hasFastMode ? (fast: boolean) => change({ fastMode: fast }) : undefined,
  };
}

/** Reads the current values of all other settings only now, so that a quick second choice doesn't undo the first. */
async function applyRuntimeChoice(
  sessionId: string,
  wanted: Partial<RuntimeChoice>,
  control: RuntimeControlCapability,
): Promise<void> {
  const session = storage.getState().sessions.get(sessionId);
  if (!session) return;
  const { metadata, runtimeEffort, fastMode } = session;
  const machineId = metadata?.machineId;
  const current = {
    modelId: resolveVisibleModelId(metadata?.modelId, currentMachineModels(machineId)),
    effort: runtimeEffort,
    fastMode,
  };
  const next = { ...current, ...wanted };
  if (plainDataEqual(next, current)) return;

  const { sessionApplyRuntimeModelChange } = await import('@/sync/ops/runtimeControls');
  const result = await sessionApplyRuntimeModelChange(
    sessionId,
    machineId,
    next.modelId,
    next.effort,
    control,
    next.fastMode,
  );
  const isDone = result.outcome === 'applied' || result.outcome === 'restart_required';
  if (machineId && isDone) saveLastSelectedModelId(machineId, next.modelId);
  showControlOutcome(t('i18nWobba.model'), result);
}
