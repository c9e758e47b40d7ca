import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { hostedPurchaseAllowed, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { runAction } from '@/hooks/useAction';
import { useNowOf } from '@/hooks/useNow';
import {
  canOpenSite,
  expiryStageLabel,
  type HostedMachine,
  siteAccessLabel,
  siteDisplayName,
} from '@/sync/machines/hostedMachines';
import { isMachineUpdateInFlight } from '@/sync/machines/machineUpdateOperation';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import {
  agentLine,
  type HostedAction,
  hostedNotice,
  hostedRowActions,
  hostedStatusLabel,
  stageColor,
} from './hostedMachineTexts';
import { HOSTED_TERM_MONTHS } from './hostedPurchase';
import type { HostedMachineActions } from './useHostedMachineActions';

const EXPIRY_REFRESH_MS = 60_000;

export function HostedMachineRow({
  machine,
  actions,
  onOpen,
}: {
  machine: HostedMachine;
  actions: HostedMachineActions;
  onOpen: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const rights = { billed: moneySurfaceVisible(), purchaseAllowed: hostedPurchaseAllowed() };
  const stage = expiryStageLabel(machine, rights.billed, useNowOf('server', EXPIRY_REFRESH_MS));
  const color = stageColor(colors, stage.tone);
  const agent = agentLine(machine);
  const notice = hostedNotice(machine, rights);
  const offered = hostedRowActions(machine, rights);
  const busy = actions.isBusy(machine.id);
  return (
    <View style={styles.row} testID={`hosted-${machine.sitePrefix}`}>
      <View style={styles.head}>
        <Icon name="globe-outline" size={ui.space[6]} color={colors.textSecondary} />
        <View style={styles.site}>
          <View style={styles.texts}>
            <SiteLink machine={machine} />
            <Text style={styles.line}>
              {machine.diskGiB} GiB · {siteAccessLabel(machine)}
            </Text>
          </View>
          <PillBadge label={hostedStatusLabel(machine.status)} leading={<StatusDot color={color} />} />
        </View>
        <IconButton
          icon="chevron-forward"
          label={t('site.site')}
          color={colors.textSecondary}
          onPress={onOpen}
          testID={`hosted-open-${machine.sitePrefix}`}
        />
      </View>
      <Text style={[styles.line, { color: inkOf(color, colors) }]}>{stage.label}</Text>
      {agent && <Text style={[styles.line, machine.updateAvailable && styles.outdated]}>{agent}</Text>}
      {notice && <Text style={styles.line}>{notice}</Text>}
      {offered.includes('renew') && (
        <View style={styles.actions}>
          <Text style={styles.line}>{t('i18nSettings.renew')}</Text>
          {HOSTED_TERM_MONTHS.map((months) => (
            <Button
              key={months}
              label={t('i18nSettings.renewMonths', { count: months })}
              variant="secondary"
              size="compact"
              disabled={busy}
              onPress={() => void actions.renew(machine, months)}
              testID={`hosted-renew-${months}`}
            />
          ))}
        </View>
      )}
      <View style={styles.actions}>
        {offered.map(
          (action) =>
            action !== 'renew' && (
              <ActionButton
                key={action}
                action={action}
                machine={machine}
                busy={busy}
                onPress={() => void actions.start(action, machine)}
              />
            ),
        )}
      </View>
    </View>
  );
}

export function SiteLink({ machine }: { machine: HostedMachine }) {
  const { siteUrl } = machine;
  const open =
    siteUrl && canOpenSite(machine) ? () => void runAction(() => openExternalUrl(siteUrl)) : undefined;
  return (
    <PlainPressable role="link" onPress={open} style={styles.link}>
      <Text style={styles.name}>{siteDisplayName(machine)}</Text>
    </PlainPressable>
  );
}

const DESTRUCTIVE: ReadonlySet<HostedAction> = new Set(['clear', 'remove-backend', 'delete']);

function ActionButton({
  action,
  machine,
  busy,
  onPress,
}: {
  action: Exclude<HostedAction, 'renew'>;
  machine: HostedMachine;
  busy: boolean;
  onPress: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const isUpgrading = action === 'upgrade' && isMachineUpdateInFlight(machine.latestUpdate);
  const renewalIcon = machine.autoRenew ? (
    <Icon name="checkmark-circle" size={ui.space[4]} color={colors.success} />
  ) : (
    <Icon name="ellipse-outline" size={ui.space[4]} color={colors.textSecondary} />
  );
  return (
    <Button
      label={action === 'check' && busy ? t('i18nSettings.checking') : actionLabel(action, isUpgrading)}
      leading={action === 'auto-renew' && renewalIcon}
      variant="secondary"
      size="compact"
      disabled={busy || isUpgrading}
      loading={action === 'check' && busy}
      onPress={onPress}
      textStyle={DESTRUCTIVE.has(action) && styles.destructive}
      testID={`hosted-${action}`}
    />
  );
}

function actionLabel(action: Exclude<HostedAction, 'renew'>, isUpgrading: boolean): string {
  switch (action) {
    case 'check':
      return t('i18nSettings.checkProvisioningProgress');
    case 'clear':
      return t('i18nSettings.clearRecord');
    case 'auto-renew':
      return t('i18nSettings.autoRenew');
    case 'relink':
      return t('i18nSettings.relinkAgent');
    case 'upgrade':
      return isUpgrading ? t('i18nSettings.upgrading') : t('i18nSettings.upgradeNorvo');
    case 'expand':
      return t('i18nSettings.expandDisk');
    case 'remove-backend':
      return t('i18nSettings.removeBackend');
    case 'delete':
      return t('i18nSettings.deleteMachine');
  }
}

const styles = StyleSheet.create((theme) => ({
  row: { gap: ui.space[3], padding: ui.space[4] },
  head: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  // A long status moves below the address rather than breaking it into syllables.
  site: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 120 },
  link: { alignSelf: 'flex-start', maxWidth: '100%' },
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  line: { ...ui.type.secondary, color: theme.colors.textSecondary },
  outdated: { color: theme.colors.ink.warning },
  destructive: { color: theme.colors.ink.warningCritical },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
  },
}));
