/** The data of the sources page. It reloads when the page opens, when the user comes back, and after changes. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { useAction } from '@/hooks/useAction';
import { useActivePoll } from '@/hooks/useActivePoll';
import { useNowOf } from '@/hooks/useNow';
import { useReturn } from '@/hooks/useReturn';
import type { LoadRequest } from '@/loading/keyedLoader';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { type KeyedLoad, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { Modal } from '@/modal/modalManager';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';
import { machineCheckHostPluginAuthStatus } from '@/sync/hostPlugins/machinePlugins';
import type { SourcesData } from '@/sync/inbox/instanceDetailModel';
import {
  asksForSignIn,
  type MachineSources,
  machineSources,
  type PluginSignIns,
} from '@/sync/inbox/sourceEntries';
import {
  inboxSourceLists,
  machineInboxConnectorTemplatesStrict,
  machineInboxDisconnectSource,
  machineInboxResumeSource,
  machineInboxSourceSessionsStrict,
  machineInboxSourceStatusStrict,
  machineInboxSubscriptionListStrict,
  machineInboxUnbindSource,
} from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { withEntry } from '@/utils/mapEntries';
import type { SourceScreen, SourceWrite } from '../instanceActions';

export type InboxSources = SourceScreen & {
  load: KeyedLoad<SourcesData>;
  templates: SourcesData['templates'];
  sources: MachineSources;
};

/** Polling interval while a source reconnects. */
const POLL_MS = 8_000;
const TIMES_REFRESH_MS = 30_000;

const NOTHING_KNOWN: SourcesData = {
  templates: [],
  subscriptions: [],
  sourceStatuses: [],
  sourceSessions: [],
  hostPlugins: [],
};

export function useInboxSources(machineId: string | undefined): InboxSources {
  const load = useKeyedLoad(machineId, readSources);
  const { data = NOTHING_KNOWN, reload } = load;
  useReaderChanges(inboxSourceLists, machineId, reload);
  // An agent may have changed something meanwhile.
  useReturn(() => void reload());
  const poll = () => {
    if (!load.loading) void reload({ force: false });
  };
  const isReconnecting = data.sourceStatuses.some(({ state }) => state === 'reconnecting');
  useActivePoll(poll, POLL_MS, isReconnecting);

  const thenReload = (write: SourceWrite): SourceWrite => {
    return (...source) => write(...source).finally(() => reload({ force: false }));
  };
  return {
    machineId,
    load,
    templates: data.templates,
    sources: machineSources(data, useSignIns(machineId, data), useNowOf(machineId, TIMES_REFRESH_MS)),
    changes: useAction(),
    onNoDraft: (_error, words) => void Modal.confirm(t('common.error'), words),
    writes: {
      pause: thenReload(machineInboxDisconnectSource),
      resume: thenReload(machineInboxResumeSource),
      unmount: thenReload(machineInboxUnbindSource),
    },
  };
}

async function readSources(machineId: string, request: LoadRequest): Promise<SourcesData> {
  const [hostPlugins, subscriptions, templates, sourceSessions, sourceStatuses] = await Promise.all([
    // If the machine doesn't answer, its cached plugins stay, and with them their sources.
    hostPluginLists.read(machineId).catch(() => hostPluginLists.cached(machineId) ?? []),
    machineInboxSubscriptionListStrict(machineId, request),
    machineInboxConnectorTemplatesStrict(machineId, request),
    machineInboxSourceSessionsStrict(machineId, request),
    machineInboxSourceStatusStrict(machineId, request),
  ]);
  return { hostPlugins, subscriptions, templates, sourceSessions, sourceStatuses };
}

/**
 * Checks for each plugin whether it is signed in, after the lists have loaded. The previous answer stays until the new
 * one arrives: otherwise a source would leave the connected ones for a moment, and close its details.
 */
function useSignIns(machineId: string | undefined, data: SourcesData): PluginSignIns {
  const known = useKeyedInstance(machineId, () => createStore<PluginSignIns>(() => new Map()));
  useEffect(() => {
    if (!machineId) return;
    let isLatest = true;
    for (const { id } of data.hostPlugins.filter(asksForSignIn)) {
      void machineCheckHostPluginAuthStatus(machineId, id).then((answer) => {
        if (isLatest) known.setState((signIns) => withEntry(signIns, id, answer), true);
      });
    }
    return () => {
      isLatest = false;
    };
  }, [machineId, data, known]);
  return useStore(known);
}
