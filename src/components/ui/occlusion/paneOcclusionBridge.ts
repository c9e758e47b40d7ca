/** Has the desktop host freeze its browser pane while a window overlay covers it, and make it live again afterwards. */
import { layoutWriter, useWindowLayoutStore } from '../layout/windowLayoutStore';
import { desiredOcclusion, type OcclusionMode } from './occlusionPolicy';
import {
  onPaneOcclusionReset,
  paneOcclusionModes,
  refreshPaneOcclusionCapability,
  setPaneOcclusion,
} from './paneOcclusionHost';

/** Number of overlays on screen that need the bridge. */
let users = 0;
/** Stops watching the layout; null while the bridge is idle. */
let stopWatching: (() => void) | null = null;
/** The mode last sent. It is null if the host has not applied it, so that the next check sends it again. */
let sentMode: OcclusionMode | null = 'live';
/** The newest command; null once it is answered. */
let pending: symbol | null = null;

/**
 * The app's shell calls this once. The bridge itself runs only while overlays need it. Returns the function
 * that ends it.
 */
export function initPaneOcclusion(): () => void {
  let stopped = false;
  const listening = onPaneOcclusionReset(({ seq }) => repushPaneOcclusion(seq));
  void refreshPaneOcclusionCapability().then(() => {
    if (!stopped) evaluate();
  });
  return () => {
    stopped = true;
    void listening.then((stopListening) => stopListening());
  };
}

export function startPaneOcclusionBridge(): () => void {
  users++;
  stopWatching ??= useWindowLayoutStore.subscribe(evaluate);
  evaluate();
  let stopped = false;
  return () => {
    if (stopped) return;
    stopped = true;
    users--;
    restWhenLive();
  };
}

/** For when the host has made its pane live by itself: an overlay that is still open freezes it again. */
export function repushPaneOcclusion(seq: number): void {
  sentMode = 'live';
  layoutWriter.raiseSeq(seq);
  evaluate();
  restWhenLive();
}

function evaluate(): void {
  if (!stopWatching) return;
  const { layout, seq } = useWindowLayoutStore.getState();
  const wanted = desiredOcclusion(layout.nativePane.mode, paneOcclusionModes());
  if (wanted && wanted !== sentMode) void send(wanted, seq);
}

async function send(mode: OcclusionMode, seq: number): Promise<void> {
  const command = Symbol(mode);
  sentMode = mode;
  pending = command;
  const reply = await setPaneOcclusion(mode, seq);
  const applied = reply === true || reply?.applied === true;
  // Only the answer to the newest command counts.
  if (pending === command) {
    pending = null;
    if (!applied) sentMode = null;
  }
  // The host knows a higher sequence number and has dropped the command as stale. Raising the number writes
  // to the layout store, which sends the command again.
  if (reply && reply !== true && !applied && reply.seq !== undefined) layoutWriter.raiseSeq(reply.seq + 1);
  restWhenLive();
}

/**
 * If the last overlay closes before the host has answered, the bridge keeps running until the pane is live:
 * nothing else would try again.
 */
function restWhenLive(): void {
  if (users > 0 || pending || sentMode !== 'live') return;
  stopWatching?.();
  stopWatching = null;
}
