import { useEffect } from 'react';
import { watchAppState, watchWindowFocus } from '@/platform/appState';
import { apiSocket } from '@/sync/apiSocket';
import { subscribeAppEvent, subscribeCardInvalidatingHints } from '@/sync/engine/appEvents';
import { useWobbaCapability } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { isJsonObject } from '@/utils/json';
import { type CardSyncReason, createCardSyncRegistry } from './cardSyncRegistry';
import { useDecisionDockStore } from './decisionDockStore';
import { syncMachineCards } from './decisionLoads';

const cardSyncRegistry = createCardSyncRegistry({ load: syncMachineCards, watch, now: Date.now });

/** Keeps the machine's cards in the store fresh while the calling view is mounted. */
export function useCardMachineSync(machineId: string | null | undefined, enabled = true): void {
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
}

export function useDecisionDockSync(): void {
  const machineId = useWobbaMachineId();
  useCardMachineSync(machineId, useWobbaCapability(machineId) === 'supported');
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

function watch(reload: (reason: CardSyncReason) => void): () => void {
  const ends = [
    subscribeAppEvent('norvo:card-updated', applyCardEvent),
    subscribeCardInvalidatingHints(() => reload('must')),
    apiSocket.onStatusChange((status) => status === 'connected' && reload('must')),
    watchAppState((active) => active && reload('focus')),
    watchWindowFocus(() => reload('focus')),
  ];
  return () => {
    for (const end of ends) end();
  };
}

function applyCardEvent(event: unknown): void {
  if (!isJsonObject(event)) return;
  const machineId = typeof event.machineId === 'string' ? event.machineId : null;
  useDecisionDockStore.getState().ingestEvent(String(event.action ?? ''), event.card, machineId);
}
