/**
 * The native browser pane. A tab can't lay a browser over its page, so it shows what a host would show there by name; the
 * tabs themselves are real, and the machine's.
 */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type Commands, command, type HostParts } from '../command';

const RectSchema = z.object({ x: z.number(), y: z.number(), w: z.number(), h: z.number() });

const params = <Shape extends z.ZodRawShape>(shape: Shape) => z.object({ params: z.looseObject(shape) });
const sessionId = z.string().min(1);
const ThemeSchema = z.object({ background: z.string(), text: z.string() }).partial().catch({});
const ofSession = params({ sessionId, url: z.string().nullish() });

/** The app's own page. */
const NEW_TAB_PATH = '/cef-newtab.html';

/** A host takes a moment to close its view; by then it has answered the command that asked for it. */
const CLOSES_AFTER_MS = 50;

export const paneCommands = ({ machines: { machine }, windows, log }: HostParts): Commands => {
  const { browser } = machine;
  /** The conversation whose browser the native pane shows. */
  let owner: string | null = null;
  let activeSessionId: string | null = null;
  let rect: z.infer<typeof RectSchema> | null = null;
  let layoutSeq = 0;
  let theme: z.infer<typeof ThemeSchema> = {};
  let occlusion = { mode: 'live', seq: 0 };

  const paneOf = (id: string) => browser.panes().find((pane) => pane.sessionId === id);

  const draw = () => {
    const pane = owner && rect && occlusion.mode === 'live' ? paneOf(owner) : undefined;
    windows.tell('desktop-host:pane', pane ? { rect, pane, theme } : null);
  };

  const show = (id: string) => {
    if (owner === id) return;
    owner = id;
    draw();
    windows.tell('norvo-browser-pane:native-open', { sessionId: id });
  };
  const close = () => {
    const closed = owner;
    if (closed === null) return;
    owner = null;
    draw();
    const tell = () => windows.tell('norvo-browser-pane:native-closed', { sessionId: closed });
    setTimeout(tell, CLOSES_AFTER_MS).unref();
  };

  /** What the pane can show of a conversation. */
  const attachable = (id: string) => {
    const pane = paneOf(id);
    const tab = pane?.tabs.find((other) => other.id === pane.activeTabId);
    return tab
      ? { attachable: true, title: tab.title, url: tab.url }
      : { attachable: false, reason: 'No browser target' };
  };
  const run = (id: string, name: string, fields: Record<string, unknown>) => {
    if (!machine.ownsSession(id)) throw new OperationError(`The conversation ${id} is not on this computer`);
    return browser.run(id, name, fields);
  };

  return {
    browser_metal_pane_create: command(ofSession, ({ params: { sessionId, ...fields } }) => {
      theme = ThemeSchema.parse(fields.theme);
      show(sessionId);
    }),

    browser_metal_pane_ensure_session: command(ofSession, ({ params: { sessionId, url } }, origin) => {
      if (!paneOf(sessionId)?.tabs.length) {
        const newTab = origin + NEW_TAB_PATH;
        const kind = url ? { type: 'web' } : { type: 'app', page: { url: newTab, pageKind: 'launcher' } };
        run(sessionId, 'open-tab', { tabId: crypto.randomUUID(), kind, url: url ?? newTab });
      }
      return attachable(sessionId);
    }),
    browser_metal_pane_attach_session: command(ofSession, ({ params: { sessionId } }) => {
      const reply = attachable(sessionId);
      if (reply.attachable && owner) show(sessionId);
      return reply;
    }),
    browser_metal_pane_session_status: command(ofSession, ({ params: { sessionId } }) => ({
      ...attachable(sessionId),
      paneOpen: paneOf(sessionId)?.paneOpen,
    })),

    browser_metal_pane_park: close,
    browser_metal_pane_close: close,

    browser_metal_pane_resize: command(
      params({
        rect: RectSchema.nullish(),
        clearRect: z.boolean().nullish(),
        layoutSeq: z.number().nullish(),
      }),
      ({ params: place }) => {
        const seq = place.layoutSeq ?? layoutSeq;
        if (seq < layoutSeq) return;
        layoutSeq = seq;
        if (place.clearRect) rect = null;
        else if (place.rect) rect = place.rect;
        draw();
      },
    ),

    browser_metal_pane_send_input: command(
      params({ eventType: z.string(), sessionId: sessionId.nullish() }),
      ({ params: { eventType, sessionId, ...fields } }) => {
        const id = sessionId ?? owner;
        if (!id) throw new OperationError('The browser pane has not been created');
        if (eventType === 'focus') return;
        if (eventType !== 'adopt_popup') return run(id, eventType.replaceAll('_', '-'), fields);
        return run(id, 'open-tab', { tabId: crypto.randomUUID(), url: fields.url });
      },
    ),
    browser_metal_pane_set_driver: command(
      params({ sessionId, mode: z.string() }),
      ({ params: { sessionId, mode, ...fields } }) =>
        run(sessionId, 'set-driver', { ...fields, driver: mode }),
    ),
    browser_metal_pane_set_presentation: command(
      params({ sessionId }),
      ({ params: { sessionId, ...fields } }) => run(sessionId, 'set-presentation', fields),
    ),
    browser_metal_pane_set_session_pane_open: command(
      params({ sessionId, open: z.boolean() }),
      ({ params: { sessionId, open } }) => {
        const reply = run(sessionId, 'set-pane-open', { open });
        if (!open && owner === sessionId) close();
        return reply;
      },
    ),

    /** Each window learns it by the answer: here several can be open, with a conversation each. */
    browser_metal_pane_activate_session: command(
      params({ sessionId: sessionId.nullable() }),
      ({ params: { sessionId } }) => {
        activeSessionId = sessionId;
        return { activeSessionId };
      },
    ),
    browser_metal_pane_world_state: () => ({ activeSessionId, sessions: browser.panes() }),
    browser_pane_subscription_source: () => browser.source,

    register_plugin_page_content: command(
      z.object({ pluginId: z.string(), page: z.string(), html: z.string() }),
      ({ pluginId, page, html }) =>
        log(`A desktop host would show ${html.length} characters as the page ${page} of ${pluginId}`),
    ),

    browser_metal_pane_capabilities: () => ({
      paneOcclusion: { modes: ['live', 'hidden'], inputBlock: false, snapshot: false, platform: 'web' },
    }),
    browser_metal_pane_set_occlusion: command(
      params({ mode: z.string(), seq: z.number() }),
      ({ params: { mode, seq } }) => {
        // Commands can overtake each other on their way here.
        const applied = seq >= occlusion.seq;
        if (applied) occlusion = { mode, seq };
        draw();
        return { applied, ...occlusion };
      },
    ),

    browser_metal_pane_set_theme: command(params({ theme: ThemeSchema }), ({ params: fields }) => {
      theme = fields.theme;
      draw();
    }),
  };
};
