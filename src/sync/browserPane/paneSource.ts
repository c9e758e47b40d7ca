/**
 * Receives what the host reports of its panes. The daemon behind it may be replaced at any time: only events from the
 * connection that was announced last come from the host itself.
 */
import type { ListenLocalDaemon } from '@/platform/localDaemonEvents';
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

/** Where older versions of the app stored what the hint contains now. */
const OLDER_HINTS = ['norvo.panePresentation.v3:', 'norvo.panePresentation.v2:'];

const sourceOf = (payload: unknown): string | null => {
  const { paneSource } = asJsonObject(payload);
  return typeof paneSource === 'string' && paneSource ? paneSource : null;
};

/** `readSource` asks the host for the connection in use. Resolves with the function that stops listening. */
export async function registerNativePaneSource(
  listen: ListenLocalDaemon,
  readSource: () => Promise<string | null>,
): Promise<() => void> {
  await ensureLocalMachineId({ waitMs: 0 });
  const retired = new Set<string>();
  let isDisposed = false;
  let source: string | null = null;
  /** The connection that was announced last, also while none is in use. */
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

  const handleSnapshot = (payload: unknown) => {
    const from = sourceOf(payload);
    const message = asJsonObject(asJsonObject(payload).payload ?? payload);
    const snapshot = readPaneSnapshot(message);
    // The server also relays this computer's own reports back to it.
    if (!snapshot || message._relay_loopback === true || !isRegistrationCurrent()) return;
    if (from) {
      const { localMachineId } = storage.getState();
      const isOwner = !!localMachineId && sessionAuthority(snapshot.sessionId) === localMachineId;
      if (from !== source || !isOwner || !isPresentationRevision(snapshot.presentationRevision)) return;
      markPaneAuthorityReady(snapshot.sessionId);
    }
    applyPaneSnapshot(snapshot);
  };

  const listeners: [name: string, handle: (payload: unknown) => void][] = [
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
    ['norvo-browser-pane:tabs-sync', handleSnapshot],
  ];
  const stops: (() => void)[] = [];
  for (const [name, handle] of listeners) {
    stops.push(await listen(name, ({ payload }) => !isDisposed && handle(payload)));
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

/** When another window has learned something of a pane, this one asks the host for it, too. */
export function subscribeCefPanePresentationStorage(target?: Window): () => void {
  const received = new Map<unknown, string | null>();
  return onWindowStorageChange(({ key, text }) => {
    const isHint =
      key === PANE_STORAGE_KEYS.presentationHint || OLDER_HINTS.some((name) => key?.startsWith(name));
    if (!isHint) return;
    // The answer makes this window write a hint as well, so without this check two windows would notify each other for
    // ever.
    const { scope = key } = asJsonObject(parseJson(text));
    if (text !== null && received.get(scope) === text) return;
    received.set(scope, text);
    restartPaneAuthority({ staysOpen: true });
  }, target);
}
