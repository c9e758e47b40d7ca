/** What the sources page knows of its machine. It asks anew when it opens, when the user comes back, and after changes. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { useAction } from '@/hooks/useAction';
import { useActivePoll } from '@/hooks/useActivePoll';
import { useReturn } from '@/hooks/useReturn';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { type KeyedLoad, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { Modal } from '@/modal/modalManager';
import {
  machineCheckHostPluginAuthStatus,
  machineListHostPluginsWithCatalog,
} from '@/sync/hostPlugins/machinePlugins';
import { hostPluginLists } from '@/sync/hostPlugins/queryCache';
import type { SourcesData } from '@/sync/inbox/connectorInstance';
import {
  asksForSignIn,
  type MachineSources,
  machineSources,
  type PluginSignIns,
} from '@/sync/inbox/sourceEntries';
import {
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
import type { SourceScreen } from '../instanceActions';

export type InboxSources = SourceScreen & {
  load: KeyedLoad<SourcesData>;
  templates: SourcesData['templates'];
  sources: MachineSources;
};

/** While a source reconnects. */
const POLL_MS = 8_000;

const NOTHING_KNOWN: SourcesData = {
  templates: [],
  subscriptions: [],
  sourceStatuses: [],
  sourceSessions: [],
  hostPlugins: [],
};

export function useInboxSources(machineId: string | undefined): InboxSources {
  const load = useKeyedLoad(machineId, useKeyedInstance(machineId, createSourcesReader));
  const { data = NOTHING_KNOWN, reload } = load;
  // An agent, or the details, may have changed something meanwhile.
  useReturn(() => void reload());
  useReaderChanges(hostPluginLists, machineId, reload);
  const poll = () => {
    if (!load.loading) void reload({ force: false });
  };
  const isReconnecting = data.sourceStatuses.some(({ state }) => state === 'reconnecting');
  useActivePoll(poll, POLL_MS, isReconnecting);

  const thenReload =
    (write: (machine: string, sourceId: string) => Promise<boolean>) => (machine: string, sourceId: string) =>
      write(machine, sourceId).finally(() => reload());
  return {
    machineId,
    load,
    templates: data.templates,
    sources: machineSources(data, useSignIns(machineId, data)),
    changes: useAction(),
    onNoDraft: (_error, words) => void Modal.confirm(t('common.error'), words),
    writes: {
      pause: async (machine, sourceId) => {
        const isDone = await machineInboxDisconnectSource(machine, sourceId);
        if (isDone) await reload();
        return isDone;
      },
      resume: thenReload(machineInboxResumeSource),
      unmount: thenReload(machineInboxUnbindSource),
    },
  };
}

/** For one machine. When it is slow to list its plugins, those that it listed before stay, with their sources. */
function createSourcesReader() {
  let known: SourcesData['hostPlugins'] = [];
  return async (machineId: string): Promise<SourcesData> => {
    const [listed, subscriptions, templates, sourceSessions, sourceStatuses] = await Promise.all([
      machineListHostPluginsWithCatalog(machineId, undefined, { refreshPackageIndexes: false }),
      machineInboxSubscriptionListStrict(machineId),
      machineInboxConnectorTemplatesStrict(machineId),
      machineInboxSourceSessionsStrict(machineId),
      machineInboxSourceStatusStrict(machineId),
    ]);
    if (!listed.machineError) known = listed.plugins;
    return { hostPlugins: known, subscriptions, templates, sourceSessions, sourceStatuses };
  };
}

/**
 * Asks for each plugin whether it is signed in, once the lists show. What was known stays until the new answer: otherwise a
 * source would leave the connected ones for a moment, and close its details.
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
