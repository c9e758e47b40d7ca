import { useEffect } from 'react';
import { watchAppState, watchWindowFocus } from '@/platform/appState';
import { subscribeAppEvent, subscribeCardInvalidatingHints } from '@/sync/machines/appEvents';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { useWobbaSupported } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { isJsonObject } from '@/utils/json';
import { CARDS_HANDOFF_FEATURE, CARDS_LATER_FEATURE } from './cardProtocol';
import { type CardSyncReason, createCardSyncRegistry } from './cardSyncRegistry';
import { useDecisionDockStore } from './decisionDockStore';
import { syncMachineCards } from './decisionLoads';

const cardSyncRegistry = createCardSyncRegistry({ load: syncMachineCards, watch });

/**
 * Keeps the machine's cards in the store fresh while the calling view is mounted. Returns whether there is something to
 * show: the machine has the feature, or its last load failed.
 */
export function useCardMachineSync(
  machineId: string | null | undefined,
  enabled = true,
  feature = CARDS_LATER_FEATURE,
): boolean {
  useEffect(() => {
    if (!machineId || !enabled) return;
    const release = cardSyncRegistry.retain(machineId);
    const endGreetings = storage.subscribe((state, previous) => {
      if (greetingCallsForReload(machineId, state, previous)) cardSyncRegistry.refresh(machineId);
    });
    return () => {
      endGreetings();
      release();
    };
  }, [machineId, enabled]);
  return useDecisionDockStore(
    ({ features, errors }) =>
      !!machineId && enabled && (!!features.get(machineId)?.includes(feature) || !!errors.get(machineId)),
  );
}

export function useDecisionDockSync(): boolean {
  const machineId = useWobbaMachineId();
  return useCardMachineSync(machineId, useWobbaSupported());
}

export function useHandoffCardSync(machineId: string | null | undefined, enabled: boolean): boolean {
  return useCardMachineSync(machineId, enabled, CARDS_HANDOFF_FEATURE);
}

/** A daemon that greets anew may have learned the protocol, or may now answer where it did not. */
function greetingCallsForReload(machineId: string, state: StorageState, previous: StorageState): boolean {
  const daemon = state.daemonInfoByMachine.get(machineId);
  const before = previous.daemonInfoByMachine.get(machineId);
  if (!daemon || daemon === before) return false;
  return (
    daemon.version !== before?.version ||
    daemon.capabilities.join() !== before?.capabilities.join() ||
    Boolean(useDecisionDockStore.getState().errors.get(machineId))
  );
}

function watch(machineId: string, reload: (reason: CardSyncReason) => void): () => void {
  const ends = [
    subscribeAppEvent('norvo:card-updated', applyCardEvent),
    subscribeCardInvalidatingHints(() => reload('must')),
    // At the start its greeting follows, which calls for a reload after a failure.
    onMachineReturn([machineId], ({ isInitial }) => !isInitial && reload('must')),
    watchAppState((active) => active && reload('focus')),
    watchWindowFocus(() => reload('focus')),
  ];
  return () => {
    for (const end of ends) end();
  };
}

let lastEvent: unknown;

function applyCardEvent(event: unknown): void {
  // The sync of every machine receives every event.
  if (!isJsonObject(event) || event === lastEvent) return;
  lastEvent = event;
  // Only the daemon beside the app leaves its own machine out.
  const machineId = typeof event.machineId === 'string' ? event.machineId : storage.getState().localMachineId;
  useDecisionDockStore.getState().ingestEvent(String(event.action ?? ''), event.card, machineId);
}
