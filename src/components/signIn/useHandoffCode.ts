/**
 * The computer's side of a hand-off. It requests a code, polls for the phone that claims it, and sends the
 * user's decision.
 */

import { useEffect, useRef, useState } from 'react';
import { buildHandoffQr, type HandoffStatus, parseHandoffStatus } from '@/auth/account/loginHandoff';
import { QR_LOGIN_POLL_INTERVAL_MS } from '@/auth/account/qrLogin';
import { postJson, readJsonAnswer } from '@/auth/account/tokenAnswer';
import { authedFetch } from '@/sync/api/authedFetch';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { textOf } from '@/utils/json';
import { pause } from '@/utils/pause';

export type HandoffPanelState = {
  state: 'starting' | HandoffStatus['state'] | 'error';
  qrData?: string;
  deviceName: string | null;
  /** State of the user's last decision. Undefined once the server has accepted it. */
  decision?: 'sending' | 'failed';
};

const STARTING: HandoffPanelState = { state: 'starting', deviceName: null };
const EXPIRED: HandoffStatus = { state: 'expired', deviceName: null };

export function useHandoffCode() {
  const [shown, setShown] = useState(STARTING);
  const handoff = useRef<ReturnType<typeof openHandoff>>(null);

  useEffect(() => {
    const opened = openHandoff((change) => setShown((before) => ({ ...before, ...change })));
    handoff.current = opened;
    opened.restart();
    return opened.close;
  }, []);

  return {
    ...shown,
    restart: () => handoff.current?.restart(),
    decide: (approve: boolean) => void handoff.current?.decide(approve),
  };
}

function openHandoff(show: (change: Partial<HandoffPanelState>) => void) {
  let attempt = new AbortController();
  /** The code that a decision can be sent for. Null until it has arrived, and while a decision is being sent. */
  let open: { server: string; code: string } | null = null;

  const follow = async (signal: AbortSignal) => {
    const server = requireServerUrl();
    const created = await readJsonAnswer(
      await authedFetch(`${server}/v1/auth/handoff/create`, { method: 'POST', repeatable: true }),
    );
    if (signal.aborted) return;
    const code = created.ok ? textOf(created.answer.code) : '';
    show({ state: 'waiting', qrData: buildHandoffQr(code) });
    open = { server, code };

    for (;;) {
      await pause(QR_LOGIN_POLL_INTERVAL_MS, signal);
      if (signal.aborted) return;
      // If this fails, the next poll tries again. Only the server decides when the code has expired.
      const status = await askStatus(server, code).catch(() => null);
      if (signal.aborted) return;
      if (status) show(status);
      if (status?.state === 'approved' || status?.state === 'expired') return;
    }
  };

  const restart = () => {
    attempt.abort();
    attempt = new AbortController();
    const { signal } = attempt;
    open = null;
    show({ ...STARTING, qrData: undefined, decision: undefined });
    follow(signal).catch(() => {
      if (!signal.aborted) show({ state: 'error' });
    });
  };

  const decide = async (approve: boolean) => {
    const target = open;
    if (!target) return;
    const { signal } = attempt;
    open = null;
    show({ decision: 'sending' });
    const answer = await postJson(
      `${target.server}/v1/auth/handoff/approve`,
      { code: target.code, approve },
      {},
      authedFetch,
    ).catch(() => null);
    if (signal.aborted) return;
    open = target;
    // No phone is signed in without an approval, so a rejection is final whatever the server answers.
    if (answer && !approve) restart();
    else show(answer?.ok ? { state: 'approved', decision: undefined } : { decision: 'failed' });
  };

  return { restart, decide, close: () => attempt.abort() };
}

async function askStatus(server: string, code: string): Promise<HandoffStatus> {
  const url = `${server}/v1/auth/handoff/status?code=${encodeURIComponent(code)}`;
  const { status, answer } = await readJsonAnswer(await authedFetch(url));
  return parseHandoffStatus(status, answer) ?? EXPIRED;
}
