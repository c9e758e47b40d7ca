/** The model of a conversation, how hard it thinks and how fast it answers: what the composer shows of it and changes. */
import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import { saveLastSelectedModelId } from '@/sync/models/lastSelectedModel';
import type { ModelList } from '@/sync/ops/models';
import type { RuntimeControlCapability } from '@/sync/ops/runtimeControls';
import { storage } from '@/sync/store/storage';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { createKeyQueue } from '@/utils/keyQueue';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { tellControlOutcome } from './controlOutcome';
import { resolveVisibleModelId, selectedSessionModel } from './sessionModelChoice';
import type { SessionModels } from './useSessionModels';

const ProfilePickerModal = onDemand(async () => (await import('./ProfilePickerModal')).ProfilePickerModal);
const EffortPickerModal = onDemand(async () => (await import('./EffortPickerModal')).EffortPickerModal);
const WobbaModelPicker = onDemand(
  async () => (await import('@/components/models/WobbaModelPicker')).WobbaModelPicker,
);

const changes = createKeyQueue();

type RuntimeChoice = { modelId: string; effort: string; fastMode: boolean };

export function useSessionModelControls(
  session: Session,
  list: SessionModels,
  { control, isCompact }: { control: RuntimeControlCapability; isCompact: boolean },
) {
  // It calls no hook, so the compiler would leave it out, and every key would draw the model's chips anew.
  'use memo';
  const { id: sessionId, metadata, runtimeEffort, fastMode } = session;
  const { models, defaultModelId, source } = list;
  const machineId = metadata?.machineId;
  const modelId = resolveVisibleModelId(metadata?.modelId, list);
  const model = selectedSessionModel(modelId, metadata?.modelId, list);
  const efforts = model?.supportedReasoningEfforts ?? [];

  const change = (wanted: Partial<RuntimeChoice>) =>
    void changes.run(sessionId, () => applyRuntimeChoice(sessionId, wanted, source.list.getState(), control));
  const chooseModel = () => {
    const props = { source, currentModelId: modelId, onSelect: (id: string) => change({ modelId: id }) };
    if (isCompact) Modal.show({ component: WobbaModelPicker, props });
    else {
      const description =
        control.outcome === 'restart_required' ? t('i18nWobba.restartDescription') : undefined;
      Modal.show({ component: ProfilePickerModal, props: { ...props, machineId, description } });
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
    // A model that only has its default leaves nothing to choose.
    onEffortPress: efforts.some((effort) => effort !== 'default') ? chooseEffort : undefined,
    fastModeSupported: hasFastMode,
    onFastModeChange: hasFastMode ? (fast: boolean) => change({ fastMode: fast }) : undefined,
  };
}

/** What the user leaves as it is goes along as it is by then, so a quick second choice does not undo the first. */
async function applyRuntimeChoice(
  sessionId: string,
  wanted: Partial<RuntimeChoice>,
  list: ModelList,
  control: RuntimeControlCapability,
): Promise<void> {
  const session = storage.getState().sessions.get(sessionId);
  if (!session) return;
  const { metadata, runtimeEffort, fastMode } = session;
  const machineId = metadata?.machineId;
  const current = {
    modelId: resolveVisibleModelId(metadata?.modelId, list),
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
  // Another effort chooses no model, and must not put an older one before a newer default.
  if (machineId && wanted.modelId && isDone) saveLastSelectedModelId(machineId, wanted.modelId);
  tellControlOutcome(t('i18nWobba.model'), result);
}
