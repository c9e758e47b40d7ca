/** Tells the desktop host to freeze its browser pane while a window overlay covers it, and to make it live afterwards. */
import { layoutWriter, useWindowLayoutStore } from '../layout/windowLayoutStore';
import { desiredOcclusion, type OcclusionMode } from './occlusionPolicy';
import {
  onPaneOcclusionReset,
  paneOcclusionModes,
  refreshPaneOcclusionCapability,
  setPaneOcclusion,
} from './paneOcclusionHost';

/** Overlays on screen that need the bridge. */
let users = 0;
/** Ends the watching of the layout; null while the bridge rests. */
let stopWatching: (() => void) | null = null;
/** The mode last sent; null once the host has not applied it, so that the next look sends again. */
let told: OcclusionMode | null = 'live';
/** The newest command, until it is answered. */
let pending: symbol | null = null;

/** Called once by the app's shell; the bridge itself runs only while overlays need it. Gives what ends it. */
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

/** After the host has made its pane live by itself: an overlay that is still open freezes it again. */
export function repushPaneOcclusion(seq: number): void {
  told = 'live';
  layoutWriter.raiseSeq(seq);
  evaluate();
  restWhenLive();
}

function evaluate(): void {
  if (!stopWatching) return;
  const { layout, seq } = useWindowLayoutStore.getState();
  const wanted = desiredOcclusion(layout.nativePane.mode, paneOcclusionModes());
  if (wanted && wanted !== told) void tell(wanted, seq);
}

async function tell(mode: OcclusionMode, seq: number): Promise<void> {
  const command = Symbol(mode);
  told = mode;
  pending = command;
  const reply = await setPaneOcclusion(mode, seq);
  const applied = reply === true || reply?.applied === true;
  // A newer command has the last word.
  if (pending === command) {
    pending = null;
    if (!applied) told = null;
  }
  // The host knows a higher number and took the command for a stale one. The raise is a write, and sends it again.
  if (reply && reply !== true && !applied && reply.seq !== undefined) layoutWriter.raiseSeq(reply.seq + 1);
  restWhenLive();
}

/** The last overlay is gone before the host has answered, and only the bridge can try again: it stays until the pane is live. */
function restWhenLive(): void {
  if (users > 0 || pending || told !== 'live') return;
  stopWatching?.();
  stopWatching = null;
}
