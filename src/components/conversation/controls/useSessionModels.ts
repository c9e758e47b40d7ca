import { useEffect } from 'react';
import { useMachineModels } from '@/hooks/useMachineModels';
import { useScreenActive } from '@/hooks/useScreenActive';
import type { ModelList } from '@/sync/ops/models';
import { frontendLog } from '@/utils/tauri';

const LOGGED_MODELS = 20;

/** The models of a conversation's machine, kept up to date while the conversation is visible. */
export function useSessionModels(machineId: string | undefined): ModelList {
  const isActive = useScreenActive();
  const { load, list } = useMachineModels(machineId, !isActive);
  const isKnown = load.data !== undefined;
  useEffect(() => {
    if (isKnown) frontendLog(`[SessionRuntimeModelSource] ${JSON.stringify(report(machineId, list))}`);
  }, [machineId, list, isKnown]);
  return list;
}

function report(machineId: string | undefined, { models, defaultModelId }: ModelList) {
  const ids = models.slice(0, LOGGED_MODELS).map(({ id, chat, isProxy, sourceType, vendor = null }) => ({
    id,
    chatModel: chat.model,
    isProxy,
    sourceType,
    vendor,
  }));
  return { machineId, count: models.length, defaultModelId, ids };
}
