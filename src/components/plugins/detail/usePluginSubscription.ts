/** The subscription behind a plugin: how it is connected, and what the machine's agents use it for. */
import { useEffect, useRef } from 'react';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { type HostPlugin, hostPluginAuthMode } from '@/sync/hostPlugins/hostPlugin';
import { machineStartHostPluginAuth } from '@/sync/hostPlugins/machinePlugins';
import {
  machineCheckSubscription,
  machineConnectSubscription,
  machineDisconnectSubscription,
  machineSubscriptionStatus,
  type SubscriptionStatus,
} from '@/sync/hostPlugins/subscriptionOps';
import { needsTerminalSignIn } from '@/sync/hostPlugins/subscriptionView';
import { updateConnectorSubscriptionStatus } from '@/sync/inbox/connectorsRefresh';
import { machineListProfiles, profileLists } from '@/sync/ops/modelLists';
import { machineSetSubscriptionCompress } from '@/sync/ops/runtimeControls';
import { isMachineOfflineError, refusalError } from '@/utils/rpcError';

/** After connecting a subscription, the machine needs this time to learn the vendor's models. */
const MODELS_AGAIN_AFTER_MS = 6_000;

const NOT_CONNECTED = { loggedIn: false, granted: false, connected: false };

export type PluginSubscription = ReturnType<typeof usePluginSubscription>;

export function usePluginSubscription(machineId: string | undefined, plugin: HostPlugin, vendor: string) {
  // A reload tests the connection. The status is wrapped in an object because one that contains an error is a valid
  // answer.
  const load = useKeyedLoad(
    machineId ? [machineId, vendor] : null,
    async ([machine, name], { force }) => {
      const status = await (force ? machineCheckSubscription : machineSubscriptionStatus)(machine, name);
      // While the machine is offline, its last status is more useful than an empty one.
      if (isMachineOfflineError(status.error)) throw refusalError(status.error ?? '');
      // A failed test doesn't show whether the subscription is connected.
      if (force && !status.error) updateConnectorSubscriptionStatus(machine, name, status);
      return { status };
    },
    // The call has a deadline of its own, with a better message.
    { deadlineMs: null },
  );
  const known = load.data?.status;
  const status: SubscriptionStatus | undefined = load.error
    ? { ...NOT_CONNECTED, ...known, vendor, reachable: undefined, error: load.error.message }
    : known;
  const models = useSubscriptionModels(machineId, vendor, status);

  const changing = useAction();
  const testing = useAction();
  const saving = useAction();
  const test = () => void testing.run(() => load.reload());

  const connect = async () => {
    if (!machineId) return;
    const authMode = hostPluginAuthMode(plugin);
    await changing.run(async () => {
      const before = await machineSubscriptionStatus(machineId, vendor);
      if (needsTerminalSignIn(vendor, before, authMode)) {
        await machineStartHostPluginAuth(machineId, plugin.id);
      }
      // The test that follows shows the result.
      await machineConnectSubscription(machineId, vendor);
    });
    test();
  };
  const disconnect = async () => {
    if (!machineId) return;
    await changing.run(async () => {
      const answer = await machineDisconnectSubscription(machineId, vendor, true);
      if (answer.success !== false) updateConnectorSubscriptionStatus(machineId, vendor, answer);
      // A refusal leaves the subscription connected, whatever else its answer says.
      load.update((before) => ({
        status: answer.success === false ? { ...before.status, error: answer.error } : answer,
      }));
    });
  };

  return {
    status,
    isChanging: changing.busy,
    isTesting: testing.busy,
    connect: () => void connect(),
    disconnect: () => void disconnect(),
    test,
    ...models,
    isSavingCompression: saving.busy,
    /** Null leaves the choice to the machine. If a choice can't be saved, the old one stays on display. */
    chooseCompression: (model: string | null) => {
      if (!machineId) return;
      const save = () => machineSetSubscriptionCompress(machineId, vendor, model);
      void saving.run(save, { onDone: models.reloadModels, onFailure: () => {} });
    },
  };
}

/** The models of the subscription, which are known only while the machine's agents can use it. */
function useSubscriptionModels(
  machineId: string | undefined,
  vendor: string,
  status: SubscriptionStatus | undefined,
) {
  const isSecondTry = useRef(false);
  const { data, error, reload } = useKeyedLoad(
    machineId && status?.connected ? [machineId, vendor] : null,
    async ([machine, name], { force }) => {
      const isLast = isSecondTry.current;
      isSecondTry.current = false;
      const { subscriptionCompress = {}, imageBackend } = await machineListProfiles(machine, { force });
      return {
        isLast,
        compression: new Map(Object.entries(subscriptionCompress)).get(name),
        image: imageBackend?.candidates.find(
          // Some machines append the model to the vendor's name.
          ({ kind, key }) => kind === 'subscription' && (key === name || key.startsWith(`${name}:`)),
        ),
        chosenImageKey: imageBackend?.selected,
      };
    },
  );

  useReaderChanges(profileLists, machineId, reload);

  useEffect(() => {
    if (!data || data.isLast || data.compression?.candidates.length !== 0) return;
    const timer = setTimeout(() => {
      isSecondTry.current = true;
      void reload();
    }, MODELS_AGAIN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [data, reload]);

  const known = error ? undefined : data;
  return {
    compression: known?.compression,
    image: known?.image,
    isImageDefault: !!known?.image && known.chosenImageKey === known.image.key,
    reloadModels: () => reload({ force: false }),
  };
}
