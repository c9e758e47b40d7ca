/** The actions on hosted machines, with their confirmations and messages. */
import { useEffect } from 'react';
import { notePlace } from '@/components/navigation/notePlace';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { type ActionOptions, useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import {
  finalizeHostedMachine,
  rebindAgent,
  removeAppBackend,
  setAutoRenew,
  startHostedMachineUpdate,
} from '@/sync/api/apiHostedMachines';
import { deleteMachine, extendMachine, growMachineDisk, renewalYuan } from '@/sync/api/hostedPayments';
import { type HostedMachine, siteDisplayName } from '@/sync/machines/hostedMachines';
import { t } from '@/text';
import { formatDay } from '@/text/formatMoment';
import { formatNumber } from '@/text/formatNumber';
import { refreshMachines } from '../refreshMachines';
import {
  diskConfirmation,
  type HostedAction,
  readDiskTarget,
  renewalConfirmation,
} from './hostedMachineTexts';

export type HostedMachineActions = ReturnType<typeof useHostedMachineActions>;

/**
 * The title and message become separate arguments of the dialog, and the remaining fields go along
 * as its options. See ask.
 */
type Question = { title: string; message: string; confirmText: string; destructive?: boolean };

/** The lists on screen. An action may end after its page was left, when only another page can show what it did. */
const shownLists = new Set<() => Promise<void>>();

/**
 * Reloads run side by side, and the promise rejects as soon as one of them does. With no list on
 * screen it resolves at once with an empty array.
 */
export const reloadHostedLists = () => Promise.all([...shownLists].map((reload) => reload()));

/** Each machine runs one action at a time, independently of the others. */
export function useHostedMachineActions(reload: () => Promise<void>) {
  // The machine's id serves as the row in each run below, which ties an action to its machine.
  const { run, isBusy } = useAction({ name: 'hosted-machines', parallelRows: true });
  // A reload function with a new identity replaces the old one in the set. Callers should keep it
  // stable, or it is registered again after each render.
  useEffect(() => {
    shownLists.add(reload);
    // Set.delete returns a boolean, and void turns that into the undefined that an effect's
    // cleanup should return.
    return () => void shownLists.delete(reload);
  }, [reload]);

  /** Loads the list again after each action. `onDone` reports a success. */
  const act = async <Answer>(
    { id }: HostedMachine,
    operation: () => Promise<Answer>,
    failureTitle: string,
    onDone?: ActionOptions<Answer>['onDone'],
  ) => {
    // Takes the row and the failure title from the action, so the callers below differ only in
    // their request and their success message.
    const isDone = await run(operation, {
      row: id,
      failureTitle,
      // Only the reload's promise is returned. The result of the caller's onDone isn't waited for,
      // so an open message doesn't hold back the lists.
      onDone: (answer) => {
        onDone?.(answer);
        return reloadHostedLists();
      },
    });
    // A failed action may still have changed the machine.
    if (!isDone) await reloadHostedLists();
  };

  // Runs two operations for the same machine: first the price request, then the renewal itself.
  // The question sits between them because it shows the price. The price request goes through run
  // directly rather than act, as it changes nothing that the lists would have to load again.
  const renew = async (machine: HostedMachine, months: number) => {
    const failureTitle = t('i18nSettings.renewalFailed');
    // Taken before the price request, so that the later check compares with the page on which the
    // renewal began.
    const isHere = notePlace();
    let price: number | undefined;
    const isKnown = await run(() => renewalYuan(machine, months), {
      row: machine.id,
      failureTitle,
      // The value that run returns only serves as a success flag here, so the price is carried out
      // through this outer variable.
      onDone: (amount) => {
        price = amount;
      },
    });
    // The order matters: a failed price request ends it first, then a changed page, and only then
    // is the user asked. Someone who has moved on to another page gets no question about a
    // payment, and nothing is renewed.
    if (!isKnown || !isHere() || !(await ask(renewalConfirmation(machine, months, price)))) return;
    await act(
      machine,
      () => extendMachine(machine, months),
      failureTitle,
      ({ amountYuan, balanceAfter, periodEnd }) => {
        // The charge is reported only if both the amount and the balance came back. An amount of 0
        // is still reported.
        const charge =
          amountYuan !== undefined && balanceAfter !== undefined
            ? t('i18nSettings.renewCharged', {
                amount: formatNumber(amountYuan, 2),
                balance: formatNumber(balanceAfter, 2),
              })
            : '';
        // A null end date leaves out the expiry sentence, so the message may consist of the charge
        // alone.
        const end = periodEnd === null ? '' : t('i18nSettings.renewExpiry', { date: formatDay(periodEnd) });
        Modal.alert(t('i18nSettings.renewalSuccessful'), charge + end);
      },
    );
  };

  // Asks for the new size, checks it, asks about the cost where money may be shown, and only then
  // sends the request. The current size is read once at the start, so the prompt and the check use
  // the same number even if the list reloads meanwhile.
  const expand = async (machine: HostedMachine) => {
    const size = machine.diskGiB;
    const typed = await Modal.prompt(t('i18nSettings.expandDisk'), t('i18nSettings.diskPrompt', { size }), {
      inputType: 'numeric',
      defaultValue: String(size),
      confirmText: t('i18nSettings.expand'),
    });
    // Null means that the entry was rejected, and the user is told. Another empty result ends the
    // action without a message. Keep the two apart, or the warning would appear in both cases.
    const target = readDiskTarget(typed, size);
    if (target === null) {
      Modal.alert(
        t('i18nSettings.invalidCapacity'),
        t('i18nSettings.theTargetCapacityMustExceedTheCurrentCapacity'),
      );
    }
    // Covers both outcomes without a target: the rejected entry, whose alert was just shown, and
    // the silent one.
    if (!target) return;
    // Where money may not be shown, this question is skipped, and the prompt above is the only
    // confirmation.
    if (moneySurfaceVisible() && !(await ask(diskConfirmation(machine, target)))) return;
    // The success message prefers the size from the server's answer and falls back to the
    // requested one if the answer has none. The amount appears only if it is known and money may
    // be shown.
    await act(
      machine,
      () => growMachineDisk(machine, target),
      t('i18nSettings.diskExpansionFailed'),
      ({ amountYuan, diskGiB = target }) =>
        Modal.alert(
          t('i18nSettings.diskExpanded'),
          moneySurfaceVisible() && amountYuan !== undefined
            ? t('i18nSettings.diskCharged', { amount: formatNumber(amountYuan, 2), size: diskGiB })
            : t('i18nSettings.diskSize', { size: diskGiB }),
        ),
    );
  };

  // Entry point for each action except renewing, which needs a number of months and has its own
  // function. A declined question ends it before a request is sent. The returned promise settles
  // after the action and the reload of the lists.
  const start = async (action: Exclude<HostedAction, 'renew'>, machine: HostedMachine): Promise<unknown> => {
    const question = questionBefore(action, machine);
    if (question && !(await ask(question))) return;
    const { id } = machine;
    switch (action) {
      case 'check':
        return act(
          machine,
          () => finalizeHostedMachine(id),
          t('i18nSettings.stillProvisioning'),
          ({ siteUrl, publicIp }) =>
            Modal.alert(
              t('i18nSettings.provisioningComplete'),
              siteUrl
                ? t('i18nSettings.readyAddress', { ip: publicIp ?? '', url: siteUrl })
                : t('i18nSettings.theMachineIsReadySelectToStartAConversation'),
            ),
        );
      case 'auto-renew':
        // The new value is the opposite of the one in the record passed in, not of the server's
        // current one. The reload after the action gives the next press a fresh record to invert.
        return act(
          machine,
          () => setAutoRenew(id, !machine.autoRenew),
          t('i18nSettings.couldNotUpdateSetting'),
        );
      case 'relink':
        return act(
          machine,
          () => rebindAgent(id),
          t('i18nSettings.linkingFailed'),
          () =>
            Modal.alert(
              t('i18nSettings.linkingStarted'),
              t('i18nSettings.theAgentIsBeingInstalledToCheckItsStatus'),
            ),
        );
      case 'upgrade':
        // There is no success message here. The reloaded list is the only feedback.
        return act(machine, () => startHostedMachineUpdate(id), t('i18nSettings.couldNotStartUpdate'));
      case 'expand':
        // Goes through its own dialogs first and calls act itself.
        return expand(machine);
      case 'remove-backend':
        return act(
          machine,
          () => removeAppBackend(id),
          t('i18nSettings.removalFailed'),
          () => Modal.alert(t('i18nSettings.removed'), t('i18nSettings.theSiteHasRevertedToStaticHosting')),
        );
      case 'delete':
        return act(
          machine,
          () => deleteMachine(machine),
          t('i18nSettings.deletionFailed'),
          () => {
            Modal.alert(
              t('i18nSettings.deleted'),
              t('i18nSettings.theRunningInstanceHasBeenDataVolumeIsRetained'),
            );
            // This also removes the machine from the account. If the refresh fails, the next one will show
            // that.
            refreshMachines().catch(() => {});
          },
        );
      // Sends the same request as deleting. The question and the failure title differ, there is no
      // success message, and the account's machines aren't refreshed.
      case 'clear':
        return act(machine, () => deleteMachine(machine), t('i18nSettings.couldNotClearRecord'));
    }
  };

  return { start, renew, isBusy };
}

function ask({ title, message, ...options }: Question): Promise<boolean> {
  return Modal.confirm(title, message, options);
}

/** Returns null for actions that need no confirmation or have their own. */
function questionBefore(action: HostedAction, machine: HostedMachine): Question | null {
  const prefix = machine.sitePrefix;
  switch (action) {
    case 'relink':
      return {
        title: t('i18nSettings.redeployAgent'),
        message: t('common.sentences', {
          labels: [
            t('i18nSettings.theSiteIsRunningButCouldNotBeLinked'),
            t('i18nSettings.theAgentWillBeReinstalledPublishedContentAreUnaffected'),
          ],
        }),
        confirmText: t('i18nSettings.relink'),
      };
    case 'upgrade': {
      // The operator is || rather than ??, so an empty version string is also replaced by the
      // general wording.
      const versions = t('i18nSettings.upgradeSite', {
        site: siteDisplayName(machine),
        current: machine.installedAgentVersion || t('i18nSettings.currentVersion'),
        latest: machine.latestAgentVersion || t('i18nSettings.latestVersion'),
      });
      return {
        title: t('i18nSettings.upgradeSiteNorvo'),
        message: versions + t('i18nSettings.norvoWillBrieflyGoOfflineVersionIsRestoredAutomatically'),
        confirmText: t('i18nSettings.startUpgrade'),
      };
    }
    case 'remove-backend':
      return {
        title: t('i18nSettings.removeBackendApplication'),
        message: t('i18nSettings.theBackendServiceWillBeStaticContentIsUnaffected'),
        confirmText: t('i18nSettings.remove'),
        destructive: true,
      };
    case 'delete':
      return {
        title: t('i18nSettings.deleteMachine'),
        message: [
          t('i18nSettings.deleteInstance', { prefix }),
          t('i18nSettings.theDataVolumeWillBeRetainedNotDeleted'),
          moneySurfaceVisible() ? t('i18nSettings.paymentsAreNonRefundable') : '',
        ].join(''),
        confirmText: t('common.delete'),
        destructive: true,
      };
    case 'clear':
      return {
        title: t('i18nSettings.clearRecord'),
        message: [
          t('i18nSettings.purgeRecord', { prefix }),
          t('i18nSettings.thisSitesInstanceHasAlreadyNotAffectRunningSites'),
          t('i18nSettings.theRecordCannotBeRestoredBillingHistoryIsUnaffected'),
        ].join(''),
        confirmText: t('i18nSettings.clear'),
        destructive: true,
      };
    // Renewing and expanding ask in their own functions, where the price or the target size is
    // known. The other two start at once.
    case 'check':
    case 'renew':
    case 'auto-renew':
    case 'expand':
      return null;
  }
}
