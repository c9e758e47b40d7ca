/** The texts and buttons of a hosted machine's row. */
import {
  type ExpiryStage,
  type HostedMachine,
  hasAppBackend,
  isServing,
  needsAgentRebind,
} from '@/sync/machines/hostedMachines';
import { isMachineUpdateInFlight, machineUpdateStatusLabel } from '@/sync/machines/machineUpdateOperation';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import type { ThemeColors } from '@/theme/themeTypes';

export function hostedStatusLabel(status: string): string {
  switch (status) {
    case 'provisioning':
      return t('i18nSettings.provisioningLabel');
    case 'active':
      return t('i18nSettings.running');
    case 'suspended':
      return t('i18nSettings.suspended');
    case 'archived':
      return t('i18nSettings.archived');
    case 'released':
      return t('i18nSettings.released');
    default:
      return status;
  }
}

export function stageColor(colors: ThemeColors, tone: ExpiryStage['tone']): string {
  if (tone === 'ok') return colors.success;
  return tone === 'warn' ? colors.box.warning.border : colors.warningCritical;
}

export type HostedAction =
  'check' | 'clear' | 'renew' | 'auto-renew' | 'relink' | 'upgrade' | 'expand' | 'remove-backend' | 'delete';

/** The buttons of a machine's row, in display order. */
export function hostedRowActions(
  machine: HostedMachine,
  { billed, purchaseAllowed }: { billed: boolean; purchaseAllowed: boolean },
): HostedAction[] {
  if (machine.status === 'provisioning') return ['check'];
  if (machine.status === 'released') return ['clear'];
  const { agentBound, updateAvailable, latestUpdate } = machine;
  const canUpgrade = agentBound && (updateAvailable || isMachineUpdateInFlight(latestUpdate));
  const offered: [HostedAction, boolean][] = [
    ['renew', billed],
    ['auto-renew', billed],
    ['relink', needsAgentRebind(machine)],
    ['upgrade', isServing(machine) && canUpgrade],
    ['expand', isServing(machine) && purchaseAllowed],
    ['remove-backend', isServing(machine) && hasAppBackend(machine)],
    ['delete', true],
  ];
  return offered.filter(([, isOffered]) => isOffered).map(([action]) => action);
}

/** Returns null if no agent is linked. */
export function agentLine(machine: HostedMachine): string | null {
  const { agentBound, installedAgentVersion, latestAgentVersion, updateAvailable, latestUpdate } = machine;
  if (!agentBound) return null;
  const version = installedAgentVersion || t('i18nSettings.versionUnconfirmed');
  const news = updateAvailable
    ? t('i18nSettings.upgradeAvailable', { version: latestAgentVersion ?? '' })
    : t('i18nSettings.upToDate');
  const update = latestUpdate ? ` · ${machineUpdateStatusLabel(latestUpdate)}` : '';
  const progress = isMachineUpdateInFlight(latestUpdate) ? latestUpdate?.progress : undefined;
  return `Norvo ${version}${news}${update}${progress === undefined ? '' : ` ${progress}%`}`;
}

/** Explains why the site doesn't respond, and how to restore it. */
export function hostedNotice(
  { status }: HostedMachine,
  { billed, purchaseAllowed }: { billed: boolean; purchaseAllowed: boolean },
): string | null {
  if (status === 'suspended') {
    if (billed) return t('i18nSettings.theSiteCurrentlyReturns503AfterwardDataIsArchived');
    return purchaseAllowed
      ? t('i18nSettings.theSiteCurrentlyReturns503ItToRestoreService')
      : t('i18nSettings.theSiteCurrentlyReturns503DesktopOrTheWeb');
  }
  if (status === 'archived') {
    if (billed) return t('i18nSettings.theCloudInstanceHasBeenAfterwardDataIsDeleted');
    return purchaseAllowed
      ? t('i18nSettings.theWorkloadHasStoppedTheItToRestoreService')
      : t('i18nSettings.theSiteIsArchivedAndDesktopOrTheWeb');
  }
  return null;
}

/** Returns the typed size, undefined if nothing was typed, or null if the disk can't have that size. */
export function readDiskTarget(typed: string | null, currentGiB: number): number | null | undefined {
  const text = typed?.trim();
  if (!text) return undefined;
  // A number in another notation, such as "1e2", is rather a slip than a size to pay for.
  const target = /^\d+(\.\d+)?$/.test(text) ? Number(text) : 0;
  return Number.isFinite(target) && target > currentGiB ? target : null;
}

/** Returns what to ask before a renewal is paid for. Some servers don't tell the amount. */
export function renewalConfirmation(
  { sitePrefix }: HostedMachine,
  months: number,
  amountYuan: number | undefined,
): { title: string; message: string; confirmText: string } {
  const question = t('i18nSettings.renewConfirm', { prefix: sitePrefix, count: months });
  const total =
    amountYuan !== undefined &&
    t('common.labelled', { label: t('i18nSettings.total'), value: `¥${formatNumber(amountYuan, 2)}` });
  return {
    title: t('i18nSettings.confirmRenewal'),
    message: total ? `${question}\n${total}` : question,
    confirmText: t('i18nSettings.confirmPayment'),
  };
}

/** Returns what to ask before a larger disk is paid for. */
export function diskConfirmation(
  { sitePrefix, diskGiB, diskYuanPerGiB }: HostedMachine,
  targetGiB: number,
): { title: string; message: string; confirmText: string } {
  const head = t('i18nSettings.diskConfirm', { prefix: sitePrefix, from: diskGiB, size: targetGiB });
  return {
    title: t('i18nSettings.expandDisk'),
    message:
      diskYuanPerGiB === undefined
        ? t('i18nSettings.chargeConfirm', { head })
        : t('i18nSettings.purchaseConfirm', {
            head,
            amount: formatNumber((targetGiB - diskGiB) * diskYuanPerGiB, 2),
          }),
    confirmText: t('i18nSettings.confirmPayment'),
  };
}
