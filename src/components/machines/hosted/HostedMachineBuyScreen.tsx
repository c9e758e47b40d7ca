/** Rents a machine. It is paid from the balance, or free of charge in a private deployment. */
import { router } from 'expo-router';
import { useState } from 'react';
import { notePlace } from '@/components/navigation/notePlace';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { useSettingsSidebarShell } from '@/components/navigation/useSettingsSidebarShell';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { FailureText } from '@/components/ui/StatusText';
import { paymentsEnabled, privateDeployment } from '@/config/editionFeatures';
import { hostedPurchaseAllowed } from '@/config/storefrontPolicy';
import { useAction } from '@/hooks/useAction';
import { useBalanceStatus } from '@/hooks/useBalanceStatus';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { fetchSuggestedPrefix, finalizeHostedMachine } from '@/sync/api/apiHostedMachines';
import { rentMachine } from '@/sync/api/hostedPayments';
import { t } from '@/text';
import { SignInNotice } from '../SignInNotice';
import {
  BuyPlanSection,
  BuyPrefixSection,
  BuyRegionSection,
  BuySummarySection,
  BuyTermSection,
} from './BuySections';
import { purchaseConfirmation, purchaseFigures, purchaseResultText } from './hostedPurchase';
import { regionName } from './regionSupport';
import { reloadHostedLists } from './useHostedMachineActions';
import { useHostedPurchaseCatalog } from './useHostedPurchaseCatalog';
import { usePrefixCheck } from './usePrefixCheck';

/** What was chosen and typed so far; null where the user has left the suggestion. */
type Order = { regionId: string | null; planId: string | null; months: number; prefix: string | null };

const NEW_ORDER: Order = { regionId: null, planId: null, months: 1, prefix: null };

const CENTERED = { textAlign: 'center' } as const;

export function HostedMachineBuyScreen() {
  const signedIn = useIsSignedIn();
  // Without the sidebar, the settings show a header above this page.
  const standalone = useSettingsSidebarShell();
  if (!hostedPurchaseAllowed()) {
    return (
      <SettingsPage standalone={standalone} title={t('i18nSettings.sites')}>
        <CenteredNotice
          icon="desktop-outline"
          title={t('i18nSettings.thisFeatureIsUnavailableOnThisPlatform')}
          hint={t('i18nSettings.createASiteOnDesktopAndManageItHere')}
        />
      </SettingsPage>
    );
  }
  return (
    <SettingsPage
      standalone={standalone}
      title={t('i18nSettings.newSite')}
      testID="screen-hosted-machine-buy"
    >
      {signedIn ? (
        <PurchaseForm />
      ) : (
        <SignInNotice
          hint={
            paymentsEnabled()
              ? t('i18nSettings.sitesRunOnMonthlyCloudSignInToPurchase')
              : t('i18nSettings.sitesAreHostedByThisCreateAndManageThem')
          }
        />
      )}
    </SettingsPage>
  );
}

function PurchaseForm() {
  const billed = paymentsEnabled();
  const isPrivateDeployment = privateDeployment();
  const [order, setOrder] = useState(NEW_ORDER);
  const { months, prefix: typed } = order;
  // Each region has plans of its own, of which the first one is selected.
  const { regions, regionId, plans, loading, error, selectRegion, retry } = useHostedPurchaseCatalog(
    order.regionId,
    (id) => setOrder({ ...order, regionId: id, planId: null }),
  );
  const plan = plans.find(({ planId }) => planId === order.planId) ?? plans[0];
  const [accepted, setAccepted] = useState(false);
  const { run, busy: submitting } = useAction({ name: 'hosted-purchase' });

  const { data: suggestion } = useKeyedLoad('prefix', () => fetchSuggestedPrefix());
  const { data: money } = useBalanceStatus({ enabled: billed });
  // The name can't be changed later, so a late suggestion must not replace what the user has typed.
  const prefix = typed ?? ((suggestion?.available && suggestion.suggested) || '');
  const check = usePrefixCheck(prefix);
  const balance = money?.balanceYuan ?? null;
  const figures = purchaseFigures(plan, { months, balance, billed });

  if (loading) return <CenteredNotice testID="load-waiting" />;
  if (error) {
    return (
      <CenteredNotice icon="alert-circle-outline">
        <FailureText style={CENTERED}>{error}</FailureText>
        <Button label={t('i18nSettings.retry')} onPress={retry} />
      </CenteredNotice>
    );
  }

  const canSubmit =
    !!plan && !!regionId && check.kind === 'ok' && (accepted || !billed) && !figures.insufficient;
  const submit = async () => {
    if (!canSubmit) return;
    const chosen = regions.find((region) => region.regionId === regionId);
    const { title, message, confirmText } = purchaseConfirmation({
      plan,
      months,
      region: chosen ? regionName(chosen) : regionId,
      prefix,
      total: figures.total,
      billed,
      isPrivateDeployment,
    });
    if (!(await Modal.confirm(title, message, { confirmText }))) return;
    const isHere = notePlace();
    const wanted = { regionId, planId: plan.planId, months, sitePrefix: prefix };
    await run(() => rentMachine(wanted, billed ? figures.total : undefined), {
      failureTitle: billed ? t('i18nSettings.purchaseFailedLabel') : t('i18nSettings.creationFailed'),
      onDone: (purchase) => {
        setOrder(NEW_ORDER);
        // Usually the machine isn't ready yet, and the list offers to try again.
        finalizeHostedMachine(purchase.hostedMachineId).catch(() => {});
        Modal.alert(
          billed ? t('i18nSettings.purchaseSuccessful') : t('i18nSettings.creationStarted'),
          purchaseResultText(purchase, billed),
        );
        // Returns to the list from which this page was opened, or opens one instead.
        if (isHere()) router.dismissTo(settingsHref('hosted-machines'));
        else void reloadHostedLists();
      },
    });
  };

  return (
    <>
      {regions.length > 1 && (
        <BuyRegionSection regions={regions} regionId={regionId} onSelect={selectRegion} />
      )}
      <BuyPlanSection
        plans={plans}
        selected={plan}
        billed={billed}
        onSelect={(planId) => setOrder({ ...order, planId })}
      />
      {billed && (
        <BuyTermSection
          plan={plan}
          months={months}
          onSelect={(count) => setOrder({ ...order, months: count })}
        />
      )}
      <BuyPrefixSection
        prefix={prefix}
        check={check}
        isPrivateDeployment={isPrivateDeployment}
        onChange={(text) => setOrder({ ...order, prefix: text.trim().toLowerCase() })}
      />
      <BuySummarySection
        plan={plan}
        months={months}
        figures={figures}
        balance={balance}
        billed={billed}
        accepted={accepted}
        onAccept={setAccepted}
        canSubmit={canSubmit}
        submitting={submitting}
        onSubmit={() => void submit()}
      />
    </>
  );
}
