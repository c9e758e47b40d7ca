/** Starts maintenance commands on the machine of a site, and follows them until they end. */
import { useEffect, useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import {
  fetchInvocation,
  probeSiteStatus,
  type RestartTarget,
  rebootSiteMachine,
  restartSiteServices,
} from '@/sync/api/apiHostedMachines';
import type { SiteInvocation } from '@/sync/machines/hostedMachines';
import { t } from '@/text';
import { pause } from '@/utils/pause';

/**
 * With 20 polls this makes 60 seconds of waiting, plus the time that the requests take.
 */
const POLL_MS = 3_000;
const POLLS_MAX = 20;

export const RESTART_TARGETS: readonly RestartTarget[] = ['agent', 'app', 'caddy', 'all'];

/**
 * Shown between the accepted start and the first answer, so the user sees a running command at
 * once.
 */
const JUST_STARTED: SiteInvocation = {
  state: 'running',
  exitCode: null,
  output: '',
  errorMessage: null,
  startedAt: null,
  finishedAt: null,
};

export function restartTargetLabel(target: RestartTarget): string {
  switch (target) {
    case 'agent':
      return 'Norvo Agent';
    case 'app':
      return t('site.backendApp');
    case 'caddy':
      return t('site.webService');
    case 'all':
      return t('site.allServices');
  }
}

export function useSiteMaintenance(siteId: string) {
  const { run, busy, isBusy } = useAction({ name: 'site-maintenance', key: siteId });
  const [shown, setShown] = useState<{ operation: string; result: SiteInvocation } | null>(null);
  // The state initialiser creates a single controller and keeps it across renders. Its signal
  // reaches each followed command, and unmounting aborts it, which ends the polling but not the
  // command on the machine.
  const [closing] = useState(() => new AbortController());
  useEffect(() => () => closing.abort(), [closing]);

  // The operation passed to run lasts until the polling ends, not just until the command has
  // started. If the start fails, the old result is already cleared and nothing takes its place.
  const command = (row: string, operation: string, start: () => Promise<string>) =>
    run(
      async () => {
        setShown(null);
        const invocationId = await start();
        // Binds the operation's name to each result, so the heading always belongs to the output
        // under it.
        const show = (result: SiteInvocation) => setShown({ operation, result });
        show(JUST_STARTED);
        await followInvocation(() => fetchInvocation(siteId, invocationId), show, closing.signal);
      },
      { row, failureTitle: t('site.operationFailed', { operation }) },
    );

  return {
    busy,
    isBusy,
    shown,

    probe: () => command('probe', t('site.statusCheck'), () => probeSiteStatus(siteId)),

    async restart(target: RestartTarget): Promise<void> {
      const label = restartTargetLabel(target);
      const operation = t('site.restartTarget', { target: label });
      const isSure = await Modal.confirm(operation, t('site.restartWarning', { target: label }), {
        confirmText: t('site.restart'),
      });
      // The target is part of the row, for example restart-app, so the page can tell which restart
      // is busy.
      if (isSure) await command(`restart-${target}`, operation, () => restartSiteServices(siteId, target));
    },

    async reboot(): Promise<void> {
      const isSure = await Modal.confirm(t('site.rebootHost'), t('site.rebootWarning'), {
        confirmText: t('site.forceReboot'),
        destructive: true,
      });
      if (!isSure) return;
      // A reboot yields no invocation to follow, so this goes through run directly instead of
      // command. An earlier result is cleared only once the request has succeeded.
      await run(() => rebootSiteMachine(siteId), {
        row: 'reboot',
        onDone: () => {
          setShown(null);
          Modal.alert(t('site.rebootRequested'), t('site.rebootRequestedHint'));
        },
        failureTitle: t('site.rebootFailed'),
      });
    },
  };
}

/** A command that hasn't ended after the last poll is left running. Failed polls count too. */
export async function followInvocation(
  ask: () => Promise<SiteInvocation>,
  onAnswer: (answer: SiteInvocation) => void,
  signal: AbortSignal,
  wait: typeof pause = pause,
): Promise<void> {
  // Ends at the first of three events: a state other than running, an abort, or the twentieth
  // poll. In the last case the final answer passed on may still say running.
  for (let polls = 0; polls < POLLS_MAX; polls += 1) {
    // The pause comes before the first request too, since the command has only just started.
    await wait(POLL_MS, signal);
    if (signal.aborted) return;
    // A rejected request becomes null and is skipped, so a brief loss of connection, as when
    // services restart, doesn't end the polling.
    const answer = await ask().catch(() => null);
    // Checked again because the page may have closed during the request. Otherwise the answer
    // would still be passed on.
    if (signal.aborted) return;
    // Passed on before the state is tested, so that the final result is shown as well.
    if (answer) onAnswer(answer);
    if (answer && answer.state !== 'running') return;
  }
}
