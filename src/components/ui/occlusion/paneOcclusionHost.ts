/** The desktop host's side of the occlusion: what it can do, its commands, and the picture it gives of a frozen pane. */
import { z } from 'zod';
import { invokeDesktopHost, subscribeDesktopHost } from '@/platform/desktopHost';
import { errorText } from '@/utils/errorText';
import { optionalNumber } from '@/utils/lenient';
import { createListeners } from '@/utils/listeners';
import { frontendLog, isTauri } from '@/utils/tauri';
import { OCCLUSION_MODES, type OcclusionMode } from './occlusionPolicy';

const CAPABILITIES_COMMAND = 'browser_metal_pane_capabilities';
const SET_COMMAND = 'browser_metal_pane_set_occlusion';
const RESET_EVENT = 'norvo-browser-pane:occlusion-reset';

const CapabilitySchema = z.object({
  modes: z.array(z.unknown()).transform(knownModes),
  inputBlock: z.boolean().catch(false),
  snapshot: z.boolean().catch(false),
  platform: z
    .unknown()
    .optional()
    .transform((platform) => String(platform ?? '')),
});
export type PaneOcclusionCapability = z.infer<typeof CapabilitySchema>;

const ReplySchema = z.union([
  z.literal(true),
  z.object({
    applied: z.boolean().catch(false),
    /** The mode in force. */
    mode: z.unknown().optional(),
    snapshot: z.unknown().optional(),
    /** The newest sequence number that the host knows. */
    seq: optionalNumber,
  }),
]);
export type PaneOcclusionReply = z.infer<typeof ReplySchema>;

const ResetSchema = z.object({ seq: z.number().catch(0) }).catch({ seq: 0 });

type SnapshotListener = (snapshot: unknown) => void;

let capability: PaneOcclusionCapability | null = null;
let snapshot: unknown = null;
const snapshotListeners = createListeners<[snapshot: unknown]>('pane snapshot');
let lastCommand = 0;

export async function refreshPaneOcclusionCapability(): Promise<void> {
  capability = isTauri() ? await askCapability() : null;
}

export function paneOcclusionModes(): OcclusionMode[] {
  return [...(capability?.modes ?? ['live' as const])];
}

export function paneOcclusionSupported(): boolean {
  return paneOcclusionModes().includes('hidden');
}

/** Gives nothing when no command was sent or it failed. */
export async function setPaneOcclusion(
  mode: OcclusionMode,
  seq: number,
): Promise<PaneOcclusionReply | undefined> {
  if (!isTauri() || !paneOcclusionSupported()) return;
  const sent = paneOcclusionModes().includes(mode) ? mode : 'hidden';
  const command = ++lastCommand;
  try {
    const answer = await invokeDesktopHost(SET_COMMAND, { params: { mode: sent, seq } });
    const reply = ReplySchema.safeParse(answer).data;
    // Taking the picture is slow: a quick "live" overtakes it, and the picture would then stay over a live pane.
    if (typeof reply === 'object' && reply.applied && command === lastCommand) {
      publishSnapshot(reply.mode === 'frozen' ? reply.snapshot : null);
    }
    return reply;
  } catch (error) {
    frontendLog(`[pane-occlusion] set_occlusion failed: ${errorText(error)}`, 'warn');
  }
}

/** The host has made its pane live by itself. Completes with what ends the listening. */
export async function onPaneOcclusionReset(handler: (reset: { seq: number }) => void): Promise<() => void> {
  try {
    return await subscribeDesktopHost(RESET_EVENT, (payload) => {
      publishSnapshot(null);
      handler(ResetSchema.parse(payload));
    });
  } catch {
    // Outside the host, or refused by it: no reset is ever heard.
    return () => {};
  }
}

/** A picture of the frozen pane in the host's own form, or null. */
export function getPaneOcclusionSnapshot(): unknown {
  return snapshot;
}

export function subscribePaneOcclusionSnapshot(listener: SnapshotListener): () => void {
  return snapshotListeners.subscribe(listener);
}

async function askCapability(): Promise<PaneOcclusionCapability | null> {
  try {
    const answer = await invokeDesktopHost<{ paneOcclusion?: unknown } | null>(CAPABILITIES_COMMAND, {});
    return CapabilitySchema.safeParse(answer?.paneOcclusion).data ?? null;
  } catch {
    // An older host: overlays keep left of its pane.
    return null;
  }
}

/**
 * "live" is always among them. A host that can freeze but not hide takes no command, so it counts as one that can do
 * neither: dialogs would lie under its pane.
 */
function knownModes(listed: readonly unknown[]): OcclusionMode[] {
  return listed.includes('hidden')
    ? OCCLUSION_MODES.filter((mode) => mode === 'live' || listed.includes(mode))
    : ['live'];
}

function publishSnapshot(next: unknown): void {
  const value = next ?? null;
  if (Object.is(value, snapshot)) return;
  snapshot = value;
  snapshotListeners.emit(value);
}
