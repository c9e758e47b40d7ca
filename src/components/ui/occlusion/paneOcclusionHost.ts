/** The desktop host's part of the occlusion: its capabilities, its commands, and its snapshot of a frozen pane. */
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
    /** The current mode. */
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

/** Returns undefined if no command was sent or if it failed. */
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
    // The snapshot takes a while. If a "live" has overtaken it, it must not cover the live pane.
    if (typeof reply === 'object' && reply.applied && command === lastCommand) {
      publishSnapshot(reply.mode === 'frozen' ? reply.snapshot : null);
    }
    return reply;
  } catch (error) {
    frontendLog(`[pane-occlusion] set_occlusion failed: ${errorText(error)}`, 'warn');
  }
}

/** Listens for the host making its pane live by itself. Resolves with the function that stops listening. */
export async function onPaneOcclusionReset(handler: (reset: { seq: number }) => void): Promise<() => void> {
  try {
    return await subscribeDesktopHost(RESET_EVENT, (payload) => {
      publishSnapshot(null);
      handler(ResetSchema.parse(payload));
    });
  } catch {
    // Outside the host, or if it refuses the listener, there are no such events.
    return () => {};
  }
}

/** Returns the snapshot of the frozen pane in the host's own format, or null. */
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
    // An older host lacks the command. Overlays then stay to the left of its pane.
    return null;
  }
}

/**
 * Returns the modes that both sides know, always including "live". A host that can freeze but not hide its
 * pane counts as one that can do neither: it takes no command, and dialogs would lie beneath the pane.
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
