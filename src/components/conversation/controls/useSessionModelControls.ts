/** The model of a conversation, how hard it thinks and how fast it answers: what the composer shows of it and changes. */
import { effortName } from '@/components/composer/efforts';
import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import { saveLastSelectedModelId } from '@/sync/models/lastSelectedModel';
import { modelDisplayName } from '@/sync/models/modelLabel';
import type { ModelList } from '@/sync/ops/models';
import type { RuntimeControlCapability, RuntimeControlOutcome } from '@/sync/ops/runtimeControls';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { resolveVisibleModelId, selectedSessionModel } from './sessionModelChoice';

/** STAND-IN: the pickers with quotas, groups and sign-in are not built yet. Until then a plain list does. */
const ChoiceModal = onDemand(async () => (await import('./ChoiceModal')).ChoiceModal);

/** STAND-IN: the machine isn't asked yet what its agents let the user change. Its answer to the change itself tells. */
const MODEL_CONTROL: RuntimeControlCapability = { outcome: 'applied', reason: null };

type RuntimeChoice = { modelId: string; effort: string; fastMode: boolean };

export function useSessionModelControls(session: Session, list: ModelList) {
  // It calls no hook, so the compiler would leave it out, and every key would draw the model's chips anew.
  'use memo';
  const { id: sessionId, metadata, runtimeEffort, fastMode } = session;
  const { models, defaultModelId } = list;
  const modelId = resolveVisibleModelId(metadata?.modelId, list);
  const model = selectedSessionModel(modelId, metadata?.modelId, list);
  const efforts = model?.supportedReasoningEfforts ?? [];
  const current: RuntimeChoice = { modelId, effort: runtimeEffort, fastMode };

  const change = (wanted: Partial<RuntimeChoice>) => {
    const next = { ...current, ...wanted };
    const isSame = next.modelId === modelId && next.effort === runtimeEffort && next.fastMode === fastMode;
    if (!isSame) void applyRuntimeChoice(sessionId, metadata?.machineId, next);
  };

  const chooseModel = () =>
    Modal.show({
      component: ChoiceModal,
      props: {
        title: t('i18nWobba.model'),
        choices: models.map(({ id }) => ({ id, label: modelDisplayName(id, models) ?? id })),
        chosenId: modelId,
        onSelect: (id: string) => change({ modelId: id }),
      },
    });
  const chooseEffort = () =>
    Modal.show({
      component: ChoiceModal,
      props: {
        title: t('i18nSession.effort'),
        choices: efforts.map((id) => ({ id, label: effortName(id) })),
        chosenId: runtimeEffort,
        onSelect: (effort: string) => change({ effort }),
      },
    });

  // Without a list there is nothing to choose from.
  const canChoose = models.length > 0;
  const hasFastMode = canChoose && model?.supportsFastMode === true;
  return {
    llmProfiles: models,
    selectedLlmProfileId: modelId,
    llmDefaultProfileId: defaultModelId,
    onModelPress: canChoose ? chooseModel : undefined,
    runtimeEffort,
    runtimeEffortLevels: efforts,
    onEffortPress: efforts.some((effort) => effort !== 'default') ? chooseEffort : undefined,
    fastMode,
    fastModeSupported: hasFastMode,
    onFastModeChange: hasFastMode ? (fast: boolean) => change({ fastMode: fast }) : undefined,
  };
}

async function applyRuntimeChoice(
  sessionId: string,
  machineId: string | undefined,
  { modelId, effort, fastMode }: RuntimeChoice,
): Promise<void> {
  const { sessionApplyRuntimeModelChange } = await import('@/sync/ops/runtimeControls');
  const { outcome, message } = await sessionApplyRuntimeModelChange(
    sessionId,
    machineId,
    modelId,
    effort,
    MODEL_CONTROL,
    fastMode,
  );
  if (machineId && (outcome === 'applied' || outcome === 'restart_required')) {
    saveLastSelectedModelId(machineId, modelId);
  }
  if (outcome !== 'applied') Modal.alert(outcomeTitle(outcome), message);
}

function outcomeTitle(outcome: Exclude<RuntimeControlOutcome, 'applied'>): string {
  const label = t('i18nWobba.model');
  switch (outcome) {
    case 'restart_required':
      return t('i18nWobba.controlRestart', { label });
    case 'failed':
      return t('i18nWobba.controlFailed', { label });
    case 'unsupported':
      return t('i18nWobba.controlUnsupported', { label });
  }
}
