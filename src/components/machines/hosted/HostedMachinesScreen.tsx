/** The machines that the account rents, with their actions. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadedView } from '@/components/ui/LoadedView';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
import { privateDeployment } from '@/config/editionFeatures';
import { hostedPurchaseAllowed, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useActivePoll } from '@/hooks/useActivePoll';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { usePullToRefresh } from '@/hooks/usePullToRefresh';
import { useCloseOnce, useRouteDetail } from '@/hooks/useRouteDetail';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { fetchHostedMachines } from '@/sync/api/apiHostedMachines';
import type { HostedMachine } from '@/sync/machines/hostedMachines';
import { isMachineUpdateInFlight } from '@/sync/machines/machineUpdateOperation';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SignInNotice } from '../SignInNotice';
import { HostedMachineRow } from './HostedMachineRow';
import { siteAddress } from './hostedPurchase';
import { SiteDetailPanel } from './SiteDetailPanel';
import { useHostedMachineActions } from './useHostedMachineActions';

const POLL_MS = 5_000;
/** Used while no machine is changing. In practice the list is then read only when the user returns to the page. */
const IDLE_POLL_MS = 600_000;

export function HostedMachinesScreen() {
  const signedIn = useIsSignedIn();
  const load = useKeyedLoad(signedIn ? 'sites' : null, () => fetchHostedMachines());
  const { data: machines = [], loading, loadedOnce, reload } = load;
  const poll = () => {
    if (!loading) void reload({ force: false });
  };
  useActivePoll(poll, machines.some(isChanging) ? POLL_MS : IDLE_POLL_MS, signedIn);
  const { refreshControl, refreshButton } = usePullToRefresh(reload);
  const actions = useHostedMachineActions(reload);

  const detail = useRouteDetail('site');
  const shown = machines.find(({ id }) => id === detail.id);
  const closeDetail = useCloseOnce(detail, !shown && (loadedOnce || !signedIn) && !loading);
  if (shown) {
    return (
      <View style={styles.page} testID="screen-site">
        <DetailBackBar
          title={siteAddress(shown.sitePrefix, privateDeployment())}
          onBack={closeDetail}
          testID="site-back"
        />
        <SiteDetailPanel key={shown.id} machine={shown} />
      </View>
    );
  }

  // Opened by its own address, the page begins with a list that has yet to load.
  if (detail.id && !load.error) {
    return (
      <View style={styles.page}>
        <CenteredNotice testID="load-waiting" />
      </View>
    );
  }

  const newSite = hostedPurchaseAllowed() && (
    <Button
      label={t('i18nSettings.newSite')}
      onPress={() => navigateToSettings('hosted-machine-buy')}
      testID="hosted-new"
    />
  );
  return (
    <SettingsPage
      standalone
      title={t('i18nSettings.sites')}
      subtitle={t('i18nSettings.runWebsitesAndBackendApplicationsMaintainedByTheAgent')}
      titleAccessory={
        signedIn && (
          <View style={styles.buttons}>
            {refreshButton}
            {newSite}
          </View>
        )
      }
      refreshControl={signedIn ? refreshControl : undefined}
      testID="screen-hosted-machines"
    >
      {signedIn ? (
        <LoadedView
          load={load}
          failureTitle={t('i18nSettings.loadingFailed')}
          empty={
            <CenteredNotice icon="globe-outline" title={t('i18nSettings.noSitesYet')} hint={emptyHint()}>
              {newSite}
            </CenteredNotice>
          }
        >
          {(rows) => (
            <Surface tone="grouped" padding={0}>
              {rows.map((machine, index) => (
                <View key={machine.id} style={index > 0 && styles.divided}>
                  <HostedMachineRow
                    machine={machine}
                    actions={actions}
                    onOpen={() => detail.open(machine.id)}
                  />
                </View>
              ))}
            </Surface>
          )}
        </LoadedView>
      ) : (
        <SignInNotice hint={signInHint()} />
      )}
    </SettingsPage>
  );
}

function isChanging({ status, latestUpdate }: HostedMachine): boolean {
  return status === 'provisioning' || isMachineUpdateInFlight(latestUpdate);
}

function signInHint(): string {
  if (moneySurfaceVisible()) return t('i18nSettings.sitesRunOnMonthlyCloudPurchaseAndManageThem');
  return hostedPurchaseAllowed()
    ? t('i18nSettings.sitesAreHostedByThisCreateAndManageThem')
    : t('i18nSettings.signInToViewAndManageYourSites');
}

function emptyHint(): string {
  return hostedPurchaseAllowed()
    ? t('i18nSettings.createASiteSoTheAndKeepImprovingThem')
    : t('i18nSettings.sitesCreatedOnDesktopOrForYouToManage');
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  buttons: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
}));
