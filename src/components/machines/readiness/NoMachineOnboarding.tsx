/** Replaces the home, and every page about a machine, while the user has no machine that agents could work on. */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Text } from '@/components/ui/Text';
import { showActionToast } from '@/components/ui/toast/toast';
import { PRODUCT_NAME } from '@/config/branding';
import { paymentsEnabled } from '@/config/editionFeatures';
import { hostedPurchaseAllowed } from '@/config/storefrontPolicy';
import { Modal } from '@/modal';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { fetchDaemonHello } from '@/sync/socket/daemonHello';
import { useLocalMachineId, useMachine, useMachineFilter } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { failureText } from '@/utils/errorText';
import { useAddDevice } from '../scan/useAddDevice';
import { useMachineRefresh } from '../useMachineRefresh';
import { useMachineOnboardingState } from './useMachineOnboardingState';

export function NoMachineOnboarding() {
  const { machineId } = useMachineFilter();
  const state = useMachineOnboardingState();
  return (
    <ItemList containerStyle={styles.page} testID="no-machine-onboarding">
      {machineId ? (
        <UpdateMachineCard machineId={machineId} />
      ) : state === 'loading' || state === 'connecting' ? (
        <>
          <ActivityIndicator size="small" />
          {state === 'connecting' && <Text style={styles.body}>{t('i18nSession.connectingAgent')}</Text>}
        </>
      ) : (
        <AddMachineCard />
      )}
    </ItemList>
  );
}

/** Offers both ways to get a machine: renting one, and connecting a computer. */
function AddMachineCard() {
  const ownComputer = useAddDevice();
  const { refreshing, refresh } = useMachineRefresh(alertRefreshFailure, sayIfNoneConnected);
  const offer = hostedMachineOffer();
  const product = { product: PRODUCT_NAME };
  const advice = offer?.hint ?? t('i18nSession.installComputer', product);
  return (
    <Card
      icon="cloud-outline"
      title={t('i18nSession.addMachine')}
      body={t('common.sentences', { labels: [t('i18nSession.machineExplanation', product), advice] })}
    >
      {offer && (
        <Button label={offer.label} size="large" onPress={() => navigateToSettings('hosted-machine-buy')} />
      )}
      <Button
        label={t('i18nSession.connectComputer')}
        variant={offer ? 'secondary' : 'primary'}
        size="large"
        onPress={ownComputer.open}
        testID="connect-computer"
      />
      {ownComputer.view}
      <Button
        label={refreshing ? t('i18nSession.refreshing') : t('i18nSession.refreshConnected')}
        variant="secondary"
        size="large"
        loading={refreshing}
        onPress={refresh}
      />
    </Card>
  );
}

/** A user who has a machine but still sees this page has one whose host is too old. */
function UpdateMachineCard({ machineId }: { machineId: string }) {
  const machine = useMachine(machineId);
  const isLocal = useLocalMachineId() === machineId;
  // This device's own host is updated together with the app.
  const openUpdate = () => navigateToSettings(isLocal ? 'about' : 'machines');
  return (
    <Card
      icon="arrow-up"
      title={t('i18nSession.updateMachine', { name: machine ? getMachineDisplayName(machine) : '' })}
      body={t('i18nSession.machineTooOld', { product: PRODUCT_NAME })}
    >
      <Button
        label={t('i18nSession.softwareUpdate')}
        size="large"
        onPress={openUpdate}
        testID="update-machine"
      />
      <Button
        label={t('i18nSession.refreshUpdated')}
        variant="secondary"
        size="large"
        action={() => fetchDaemonHello(machineId)}
      />
    </Card>
  );
}

/** Leads from another page's sidebar to that card, which the home shows. */
export function OutdatedMachineLine() {
  const machine = useMachine(useMachineFilter().machineId);
  if (!machine) return null;
  return (
    <ItemGroup>
      <Item
        title={t('i18nSession.updateMachine', { name: getMachineDisplayName(machine) })}
        icon={<RowIcon name="arrow-up" />}
        onPress={() => router.dismissTo('/')}
        testID="outdated-machine"
      />
    </ItemGroup>
  );
}

function Card({
  icon,
  title,
  body,
  children,
}: {
  icon: IconName;
  title: string;
  body: string;
  /** Buttons for what the user can do. */
  children: ReactNode;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.card}>
      <View style={styles.badge}>
        <Icon name={icon} size={28} color={colors.text} />
      </View>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.body}>{body}</Text>
      <View style={styles.actions}>{children}</View>
    </View>
  );
}

function hostedMachineOffer(): { hint: string; label: string } | null {
  if (!hostedPurchaseAllowed()) return null;
  return paymentsEnabled()
    ? { hint: t('i18nSession.buyHostHint'), label: t('i18nSession.buyHost') }
    : { hint: t('i18nSession.createHostHint'), label: t('i18nSession.createHost') };
}

/** Otherwise the page shows that a machine has come, by making room for the home. */
function sayIfNoneConnected(): void {
  if (storage.getState().machines.size > 0) return;
  showActionToast({ icon: 'desktop-outline', title: t('i18nSession.notYetConnected') });
}

function alertRefreshFailure(error: unknown): void {
  const message = failureText(error, t('i18nSession.machineRefreshFailed'));
  Modal.alert(t('i18nSession.refreshTitle'), message);
}

const styles = StyleSheet.create((theme) => ({
  page: {
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[4],
  },
  card: {
    width: '100%',
    maxWidth: ui.content.dialog,
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[6],
    borderRadius: ui.radius.dialog,
    backgroundColor: theme.colors.groupped.card,
  },
  badge: { padding: ui.space[4], borderRadius: ui.radius.pill, backgroundColor: theme.colors.accent.subtle },
  title: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text, textAlign: 'center' },
  body: { ...ui.type.secondary, color: theme.colors.textSecondary, textAlign: 'center' },
  actions: { alignSelf: 'stretch', gap: ui.space[2], marginTop: ui.space[2] },
}));
