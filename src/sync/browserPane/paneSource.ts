/**
 * Listens to what the host tells of its panes. The daemon behind it may be replaced at any time: only what comes by the
 * connection that is announced now is the host's own word.
 */
import type { HostEventListen } from '@/platform/hostEvents';
import { onWindowStorageChange } from '@/platform/windowStorage';
import { asJsonObject, parseJson } from '@/utils/json';
import { ensureLocalMachineId } from '../localMachineId';
import { PANE_STORAGE_KEYS } from '../settings/windowRecords';
import { storage } from '../store/storage';
import {
  capturePaneRecoveryScope,
  disposeCefPaneRecovery,
  raisePaneAuthorityGeneration,
} from './paneRecovery';
import { markPaneAuthorityReady, sessionAuthority } from './paneScopes';
import { readPaneSnapshot } from './paneSnapshot';
import { applyPaneSnapshot, forgetPaneAuthority, restartPaneAuthority } from './paneSync';
import { isPresentationRevision } from './presentationAdmission';

/** Where older versions of the app kept what the hint now tells. */
const OLDER_HINTS = ['norvo.panePresentation.v3:', 'norvo.panePresentation.v2:'];

const sourceOf = (payload: unknown): string | null => {
  const { paneSource } = asJsonObject(payload);
  return typeof paneSource === 'string' && paneSource ? paneSource : null;
};

/** `readSource` asks the host for the connection in use. Completes with what ends the listening. */
export async function registerNativePaneSource(
  listen: HostEventListen,
  readSource: () => Promise<string | null>,
): Promise<() => void> {
  await ensureLocalMachineId({ waitMs: 0 });
  const retired = new Set<string>();
  let isDisposed = false;
  let source: string | null = null;
  /** The last one that was announced, also while none is in use. */
  let announced: string | null = null;
  let changes = 0;
  let isRegistrationCurrent = capturePaneRecoveryScope();

  const change = (next: string | null, options?: { staysOpen: boolean }) => {
    source = next;
    changes += 1;
    raisePaneAuthorityGeneration();
    isRegistrationCurrent = capturePaneRecoveryScope();
    restartPaneAuthority(options);
  };
  const announce = (next: string | null) => {
    if (next !== null && retired.has(next)) return;
    announced = next;
    change(next, { staysOpen: true });
  };

  const askForSource = async (): Promise<void> => {
    const before = changes;
    const answer = await readSource().catch(() => null);
    if (!isDisposed && before === changes && isRegistrationCurrent()) announce(answer);
  };

  const hearSnapshot = (payload: unknown) => {
    const from = sourceOf(payload);
    const message = asJsonObject(asJsonObject(payload).payload ?? payload);
    const snapshot = readPaneSnapshot(message);
    // What this computer told others comes back by way of the server.
    if (!snapshot || message._relay_loopback === true || !isRegistrationCurrent()) return;
    if (from) {
      const { localMachineId } = storage.getState();
      const isOwner = !!localMachineId && sessionAuthority(snapshot.sessionId) === localMachineId;
      if (from !== source || !isOwner || !isPresentationRevision(snapshot.presentationRevision)) return;
      markPaneAuthorityReady(snapshot.sessionId);
    }
    applyPaneSnapshot(snapshot);
  };

  const listeners: [name: string, hear: (payload: unknown) => void][] = [
    ['local-daemon:subscriber-ready', (payload) => announce(sourceOf(payload))],
    [
      'norvo-browser-pane:source-retired',
      (payload) => {
        const gone = sourceOf(payload);
        if (!gone) return;
        retired.add(gone);
        if (gone === announced) announce(null);
      },
    ],
    ['norvo-browser-pane:tabs-sync', hearSnapshot],
  ];
  const stops: (() => void)[] = [];
  for (const [name, hear] of listeners) {
    stops.push(await listen(name, ({ payload }) => !isDisposed && hear(payload)));
  }
  stops.push(
    subscribeCefPanePresentationStorage(),
    storage.subscribe(() => {
      if (isRegistrationCurrent()) return;
      change(null);
      void askForSource();
    }),
  );
  if (!isRegistrationCurrent()) isRegistrationCurrent = capturePaneRecoveryScope();
  await askForSource();

  return () => {
    isDisposed = true;
    forgetPaneAuthority();
    disposeCefPaneRecovery();
    for (const stop of stops) stop();
  };
}

/** Another window has learned something of a pane: this one asks the host for it, too. */
export function subscribeCefPanePresentationStorage(target?: Window): () => void {
  const heard = new Map<unknown, string | null>();
  return onWindowStorageChange(({ key, text }) => {
    const isHint =
      key === PANE_STORAGE_KEYS.presentationHint || OLDER_HINTS.some((name) => key?.startsWith(name));
    if (!isHint) return;
    // The answer makes this window write a hint as well. Two windows would go on telling each other the same for ever.
    const { scope = key } = asJsonObject(parseJson(text));
    if (text !== null && heard.get(scope) === text) return;
    heard.set(scope, text);
    restartPaneAuthority({ staysOpen: true });
  }, target);
}
