/** What the desktop host does with its browser panes. Outside the host every command fails. */
import { z } from 'zod';
import { invokeDesktopHost } from '@/platform/desktopHost';
import { asJsonObject } from '@/utils/json';
import { optionalFlag, optionalText } from '@/utils/lenient';
import { frontendLog, type LogLevel } from '@/utils/tauri';
import { type PaneWorld, readPaneWorld } from './paneSnapshot';

/** In physical pixels. */
export type HostRect = { x: number; y: number; w: number; h: number };

/** The colours of the pane's own controls. */
export type CefPaneTheme = {
  dark: boolean;
  background: string;
  chromeBackground: string;
  toolbarBackground: string;
  surface: string;
  surfaceHigh: string;
  surfaceHighest: string;
  text: string;
  textSecondary: string;
  divider: string;
};

/** `width` is in layout units. By `layoutSeq` the host drops a place that a later layout has overtaken. */
export type PaneResize = { width: number } & (
  | { rect?: undefined; clearRect?: undefined }
  | { clearRect: true; layoutSeq: number }
  | { rect: HostRect; layoutSeq: number }
);

export type PaneInput = { eventType: string } & Readonly<Record<string, unknown>>;

const PROFILE_ID = 'default';

const AttachReplySchema = z.object({
  /** Whether the conversation has a browser that the pane can show. */
  attachable: z.boolean().catch(false),
  /** The reason when it has none. */
  reason: optionalText,
  title: optionalText,
  /** The page that the browser shows. */
  url: optionalText,
});
export type PaneAttachReply = z.output<typeof AttachReplySchema>;

const SessionStatusSchema = AttachReplySchema.pick({ attachable: true, reason: true }).extend({
  paneOpen: optionalFlag,
});
export type PaneSessionStatus = z.output<typeof SessionStatusSchema>;

export const paneHost = {
  /** Makes the native pane, for one conversation. */
  async create(pane: {
    sessionId: string;
    paneWidth: number;
    /** The pane's share of the window. */
    widthRatio: number;
    theme: CefPaneTheme;
    loadingText: string;
  }): Promise<void> {
    await send('browser_metal_pane_create', pane);
  },

  /** Starts the conversation's browser, or takes the one that runs. */
  async ensureSession(sessionId: string, url?: string): Promise<PaneAttachReply> {
    const params = { sessionId, profileId: PROFILE_ID, url, forceNewTab: false };
    return AttachReplySchema.parse(asJsonObject(await send('browser_metal_pane_ensure_session', params)));
  },

  async attachSession(sessionId: string, url?: string): Promise<PaneAttachReply> {
    const params = { sessionId, profileId: PROFILE_ID, url };
    return AttachReplySchema.parse(asJsonObject(await send('browser_metal_pane_attach_session', params)));
  },

  async sessionStatus(sessionId: string): Promise<PaneSessionStatus> {
    const params = { sessionId, profileId: PROFILE_ID };
    return SessionStatusSchema.parse(asJsonObject(await send('browser_metal_pane_session_status', params)));
  },

  /** Takes the native pane away, and keeps it for later. */
  async park(): Promise<void> {
    await invokeDesktopHost('browser_metal_pane_park', {});
  },

  async close(): Promise<void> {
    await invokeDesktopHost('browser_metal_pane_close', {});
  },

  async resize(place: PaneResize): Promise<void> {
    await send('browser_metal_pane_resize', place);
  },

  sendInput(input: PaneInput): Promise<unknown> {
    return send('browser_metal_pane_send_input', input);
  },

  setDriver(change: {
    sessionId: string;
    tabId: string;
    mode: string;
    releaseReason?: string;
  }): Promise<unknown> {
    return send('browser_metal_pane_set_driver', change);
  },

  setPresentation(change: {
    sessionId: string;
    mode: 'docked' | 'fullscreen';
    tabId?: string;
  }): Promise<unknown> {
    return send('browser_metal_pane_set_presentation', change);
  },

  /** Gives the revision of the change as the host sent it; undefined when the host refused. */
  async setSessionPaneOpen(sessionId: string, open: boolean): Promise<unknown> {
    const reply = asJsonObject(await send('browser_metal_pane_set_session_pane_open', { sessionId, open }));
    if (reply.success === false) return;
    return reply.presentationRevision ?? asJsonObject(reply.data).presentationRevision;
  },

  /** Gives the conversation that the host has chosen, and undefined when it says nothing of that. */
  async activateSession(sessionId: string | null): Promise<string | null | undefined> {
    const reply = asJsonObject(await send('browser_metal_pane_activate_session', { sessionId }));
    if (!('activeSessionId' in reply)) return;
    return typeof reply.activeSessionId === 'string' ? reply.activeSessionId || null : null;
  },

  async worldState(): Promise<PaneWorld> {
    return readPaneWorld(await invokeDesktopHost('browser_metal_pane_world_state', {}));
  },

  async setTheme(theme: CefPaneTheme): Promise<void> {
    await send('browser_metal_pane_set_theme', { theme });
  },

  async showOmnibox(rect: HostRect): Promise<void> {
    await send('browser_metal_pane_omnibox_show', { rect });
  },

  async hideOmnibox(): Promise<void> {
    await invokeDesktopHost('browser_metal_pane_omnibox_hide', {});
  },

  /** The daemon's connection through which the host receives events about tabs. Null without one. */
  async subscriptionSource(): Promise<string | null> {
    const source = await invokeDesktopHost('browser_pane_subscription_source', {});
    return typeof source === 'string' ? source || null : null;
  },
};

/** Writes one line to the host's log. */
export function logPane(message: string, level: LogLevel = 'info'): void {
  frontendLog(`[browser-metal-pane] ${message}`, level);
}

function send(command: string, params: object): Promise<unknown> {
  return invokeDesktopHost(command, { params });
}
