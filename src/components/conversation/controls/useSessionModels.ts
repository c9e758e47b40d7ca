import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { createMachineModels, type MachineModels } from '@/components/models/machineModels';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useScreenActive } from '@/hooks/useScreenActive';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import type { ModelList } from '@/sync/ops/models';

/** The list, and where the pickers that the conversation opens read it on. */
export type SessionModels = ModelList & { source: MachineModels };

/** The models that a conversation's machine offers, kept current while it changes them. */
export function useSessionModels(machineId: string | undefined): SessionModels {
  const source = useKeyedInstance(machineId, () => createMachineModels(machineId));
  const { models, defaultModelId } = useStore(source.list);
  const isActive = useScreenActive();
  /** Null again once its machine has told of a change that is not loaded yet. */
  const loaded = useRef<MachineModels | null>(null);

  useEffect(() => {
    const reload = () => {
      loaded.current = source;
      // After a failure the list that was loaded before stays.
      void source.load().catch(() => {});
    };
    if (isActive && loaded.current !== source) reload();
    return subscribeAppEvent('norvo:llm-profiles-updated', () => {
      if (isActive) reload();
      else loaded.current = null;
    });
  }, [source, isActive]);
  useMachineReturn(machineId, () => void source.load().catch(() => {}));
  return { models, defaultModelId, source };
}
