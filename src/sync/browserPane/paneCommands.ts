/** Sends commands for a conversation's tabs to whoever runs its browser: the desktop host, or another machine. */
import { systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { asJsonObject } from '@/utils/json';
import { pause } from '@/utils/pause';
import { refusalError } from '@/utils/rpcError';
import { isTauri } from '@/utils/tauri';
import { apiSocket } from '../apiSocket';
import { getLocalHostInfo } from '../socket/localHost';
import { logPane, type PaneInput, paneHost } from './paneHost';
import { isPaneOnOtherMachine, sessionAuthority } from './paneScopes';
import type { PaneTabDriver } from './paneTabs';

/** What a new tab shows: a web page, or one of the app's own. */
export type NewTabKind =
  | { type: 'web'; url: string }
  | { type: 'app'; page: { url: string; pageKind: 'thread' | 'plugin' | 'launcher' } };

type PaneTabCommands = {
  'open-tab': { tabId: string; kind: NewTabKind; url: string };
  'switch-tab': { tabId: string };
  'close-tab': { tabId: string };
  /** Without a tab, all that have ended are dismissed. */
  'dismiss-ended': { tabId?: string };
  /** Shows another page in a tab. */
  open: { targetId: string; url: string };
  'set-driver': { tabId: string; driver: PaneTabDriver; releaseReason?: string };
  'set-presentation': { mode: 'fullscreen'; tabId: string };
};

type PaneInputOptions = {
  /** How long a command is retried while the pane isn't ready. */
  retryMs?: number;
  retryDelayMs?: number;
  logLabel?: string;
};

const NOT_READY = [
  'control socket',
  'no such file',
  'connection refused',
  'not connected',
  'has not been created',
];

/** Resolves with the answer as it came; rejects when it is a refusal. */
export async function sendPaneTabCommand<Name extends keyof PaneTabCommands>(
  sessionId: string,
  command: Name,
  params: PaneTabCommands[Name],
): Promise<unknown> {
  // The desktop host would not find the tab of another machine's conversation.
  if (isTauri() && !isPaneOnOtherMachine(sessionId)) return sendToHost(sessionId, command, params);

  const machineId = sessionAuthority(sessionId) || (await getLocalHostInfo())?.machineId;
  if (!machineId) throw new Error('browser pane command has no target machine');
  const reply = await apiSocket.machineRPC(machineId, 'browser-tab-command', {
    ...params,
    command,
    sessionId,
  });
  const { success, error } = asJsonObject(reply);
  if (success === false) throw refusalError(typeof error === 'string' && error ? error : `${command} failed`);
  return reply;
}

function sendToHost<Name extends keyof PaneTabCommands>(
  sessionId: string,
  command: Name,
  params: PaneTabCommands[Name],
): Promise<unknown> {
  if ('driver' in params) {
    const { tabId, driver: mode, releaseReason } = params;
    return paneHost.setDriver({ sessionId, tabId, mode, releaseReason });
  }
  if ('mode' in params) return paneHost.setPresentation({ ...params, sessionId });
  return paneHost.sendInput({ ...params, eventType: command.replaceAll('-', '_'), sessionId });
}

/** For the native pane itself, and only in the desktop app. */
export async function sendCefPaneInput(
  input: PaneInput,
  { retryMs = 0, retryDelayMs = 50, logLabel }: PaneInputOptions = {},
): Promise<void> {
  const deadline = systemClock.now() + retryMs;
  for (let attempts = 1; ; attempts++) {
    try {
      await paneHost.sendInput(input);
      if (attempts > 1 && logLabel) logPane(`${logLabel} succeeded after ${attempts} attempts`);
      return;
    } catch (error) {
      if (!isPaneReadinessError(error) || systemClock.now() >= deadline) throw error;
      await pause(retryDelayMs);
    }
  }
}

function isPaneReadinessError(error: unknown): boolean {
  const text = errorText(error).toLowerCase();
  return NOT_READY.some((sign) => text.includes(sign));
}
