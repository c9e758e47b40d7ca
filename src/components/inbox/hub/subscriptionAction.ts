/** Signs a machine in to a vendor's subscription, and out of it. */
import { openMobileOAuthWebView } from '@/components/models/SubscriptionOAuthWebViewModal';
import { showSignInFailure } from '@/components/models/useSubscriptionSignIn';
import { Modal } from '@/modal/modalManager';
import { signInWithSubscriptionOAuth } from '@/sync/hostPlugins/subscriptionOAuth';
import { machineDisconnectSubscription } from '@/sync/hostPlugins/subscriptionOps';
import type { ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { refreshConnectorsFast, updateConnectorSubscriptionStatus } from '@/sync/inbox/connectorsRefresh';
import { askAbout } from '@/sync/machines/machineInWords';
import { t } from '@/text';
import { refusalError } from '@/utils/rpcError';
import type { Hub } from './useConnectorsHub';

type Subscription = { pluginId: string; vendor: string };

export function pressSubscription(
  { machineId, data, permissions }: Hub,
  { pluginId, vendor }: Subscription,
  { name, state }: Pick<ConnectorEntry, 'name' | 'state'>,
): void {
  if (!machineId) return;
  if (state === 'connected') return void disconnect(machineId, vendor, name, permissions);

  const signIn = () =>
    signInWithSubscriptionOAuth(machineId, pluginId, vendor, {
      openPage: (authorizeUrl) => openMobileOAuthWebView(authorizeUrl, name),
      existingPlugins: data.hostPlugins,
    });
  void permissions.run(signIn, {
    row: vendor,
    onDone: (status) => {
      updateConnectorSubscriptionStatus(machineId, vendor, status);
      return refreshConnectorsFast(machineId, { force: true });
    },
    onFailure: showSignInFailure,
  });
}

async function disconnect(
  machineId: string,
  vendor: string,
  name: string,
  permissions: Hub['permissions'],
): Promise<void> {
  const isSure = await Modal.confirm(name, askAbout(machineId, t('connectors.stateConnected')), {
    // "OK" beside "Connected" would sign out those who only wanted to look.
    confirmText: t('inbox.disconnect'),
    destructive: true,
  });
  if (!isSure) return;
  const signOut = async () => {
    const status = await machineDisconnectSubscription(machineId, vendor, true);
    if (status.error) throw refusalError(status.error);
    updateConnectorSubscriptionStatus(machineId, vendor, status);
  };
  await permissions.run(signOut, { row: vendor });
}
