/**
 * The native browser pane. A browser tab can't draw another page over its own, so it shows the name of the page that a
 * desktop host would show there. The tabs themselves are real and belong to the machine.
 */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type Caller, type Commands, command, type HostParts } from '../command';

const RectSchema = z.object({ x: z.number(), y: z.number(), w: z.number(), h: z.number() });

/**
 * The pane commands wrap their arguments in one `params` object. Its unlisted fields are kept, and
 * handlers gather them with a rest pattern to pass on to the browser.
 */
const params = <Shape extends z.ZodRawShape>(shape: Shape) => z.object({ params: z.looseObject(shape) });
const sessionId = z.string().min(1);
/**
 * Either colour may be missing. An invalid or absent theme becomes an empty one instead of failing
 * the command: `{ background: 5 }` yields `{}`.
 */
const ThemeSchema = z.object({ background: z.string(), text: z.string() }).partial().catch({});
const ofSession = params({ sessionId, url: z.string().nullish() });

/** The app's own page for new tabs. */
const NEW_TAB_PATH = '/cef-newtab.html';

/** A host takes a moment to close its view, and answers the command before. */
const CLOSES_AFTER_MS = 50;

/**
 * The state of the native pane in one window. A real host has one window, but here several browser tabs can be open.
 */
type View = {
  /** The conversation whose browser the window shows. */
  owner: string | null;
  /**
   * Set apart from `owner`: activating a session neither draws the pane nor changes whose browser
   * is shown.
   */
  activeSessionId: string | null;
  /**
   * Null until the window sends a rectangle, and nothing is drawn until then.
   */
  rect: z.infer<typeof RectSchema> | null;
  /**
   * The highest layout number accepted so far. Resizes with a lower one are ignored.
   */
  layoutSeq: number;
  theme: z.infer<typeof ThemeSchema>;
  /**
   * The pane is drawn only in the mode `live`. Any other string hides it.
   */
  occlusion: { mode: string; seq: number };
};

export const paneCommands = ({ machines: { machine }, windows, log }: HostParts): Commands => {
  const { browser } = machine;
  // Keyed by window id, so that tabs of the same platform don't overwrite each other's owner,
  // rectangle or theme.
  const views = new Map<string, View>();
  // Creates the view on first use and stores it, so callers can change the returned object
  // directly and need not write it back.
  const viewOf = ({ id }: Pick<Caller, 'id'>): View => {
    const view = views.get(id) ?? {
      owner: null,
      activeSessionId: null,
      rect: null,
      layoutSeq: 0,
      theme: {},
      occlusion: { mode: 'live', seq: 0 },
    };
    views.set(id, view);
    return view;
  };
  // A window that can't be reached just misses the event. The state in its view has changed all
  // the same.
  const emitTo = (id: string, event: string, payload: unknown) => windows.reach(id)?.({ event, payload });

  const paneOf = (id: string) => browser.panes().find((pane) => pane.sessionId === id);

  // Sends the window its whole picture, or null when there is nothing to show: no owner, no
  // rectangle, a mode other than `live`, or no pane for the conversation. Changes to these fields
  // reach the screen only through a call of this.
  const draw = (window: Pick<Caller, 'id'>) => {
    const { owner, rect, occlusion, theme } = viewOf(window);
    const pane = owner && rect && occlusion.mode === 'live' ? paneOf(owner) : undefined;
    emitTo(window.id, 'desktop-host:pane', pane ? { rect, pane, theme } : null);
  };

  // Asking again for the conversation already shown does nothing, so the window gets no second
  // open event.
  const show = (window: Caller, sessionId: string) => {
    const view = viewOf(window);
    if (view.owner === sessionId) return;
    view.owner = sessionId;
    draw(window);
    emitTo(window.id, 'norvo-browser-pane:native-open', { sessionId });
  };
  // Clears the owner at once and reports the closing later. A second close in between finds no
  // owner and returns, so one closing gives one event. The id is kept in a constant because the
  // owner may be another conversation when the timer fires.
  const close = (window: Pick<Caller, 'id'>) => {
    const view = viewOf(window);
    const sessionId = view.owner;
    if (sessionId === null) return;
    view.owner = null;
    draw(window);
    setTimeout(
      () => emitTo(window.id, 'norvo-browser-pane:native-closed', { sessionId }),
      CLOSES_AFTER_MS,
    ).unref();
  };

  /** What the pane can show of a conversation, if anything. */
  const attachable = (id: string) => {
    const pane = paneOf(id);
    const tab = pane?.tabs.find((other) => other.id === pane.activeTabId);
    return tab
      ? { attachable: true, title: tab.title, url: tab.url }
      : { attachable: false, reason: 'No browser target' };
  };
  // Every operation on a conversation's browser goes through here, so one that this machine
  // doesn't own is refused before the browser sees it.
  const run = (id: string, name: string, fields: Record<string, unknown>) => {
    if (!machine.ownsSession(id)) throw new OperationError(`The conversation ${id} is not on this computer`);
    return browser.run(id, name, fields);
  };

  return {
    browser_metal_pane_create: command(ofSession, ({ params: { sessionId, ...fields } }, window) => {
      // Must come before `show`, which draws with the stored theme.
      viewOf(window).theme = ThemeSchema.parse(fields.theme);
      show(window, sessionId);
    }),

    browser_metal_pane_ensure_session: command(ofSession, ({ params: { sessionId, url } }, { origin }) => {
      if (!paneOf(sessionId)?.tabs.length) {
        const newTab = origin + NEW_TAB_PATH;
        // An address makes a web tab. Without one, the tab is the app's launcher page on the
        // origin of the calling window.
        const kind = url ? { type: 'web' } : { type: 'app', page: { url: newTab, pageKind: 'launcher' } };
        run(sessionId, 'open-tab', { tabId: crypto.randomUUID(), kind, url: url ?? newTab });
      }
      // The pane is read again right after `run`, with no await between, so the reply depends on
      // `open-tab` having added the tab by then.
      return attachable(sessionId);
    }),
    browser_metal_pane_attach_session: command(ofSession, ({ params: { sessionId } }, window) => {
      // Attaching switches a window that already shows some conversation. A window without an
      // owner gets the reply only, and needs the create command first.
      const reply = attachable(sessionId);
      if (reply.attachable && viewOf(window).owner) show(window, sessionId);
      return reply;
    }),
    browser_metal_pane_session_status: command(ofSession, ({ params: { sessionId } }) => ({
      ...attachable(sessionId),
      paneOpen: paneOf(sessionId)?.paneOpen,
    })),

    browser_metal_pane_park: (_, window) => close(window),
    browser_metal_pane_close: (_, window) => close(window),

    browser_metal_pane_resize: command(
      params({
        rect: RectSchema.nullish(),
        clearRect: z.boolean().nullish(),
        layoutSeq: z.number().nullish(),
      }),
      ({ params: place }, window) => {
        const view = viewOf(window);
        // A resize without a number takes the current one and is therefore accepted. After number
        // 5, a resize with 4 is dropped, while one with 5 or none applies.
        const seq = place.layoutSeq ?? view.layoutSeq;
        if (seq < view.layoutSeq) return;
        view.layoutSeq = seq;
        // Clearing wins when both fields are sent. With neither, the old rectangle stays and is
        // drawn again.
        if (place.clearRect) view.rect = null;
        else if (place.rect) view.rect = place.rect;
        draw(window);
      },
    ),

    browser_metal_pane_send_input: command(
      params({ eventType: z.string(), sessionId: sessionId.nullish() }),
      ({ params: { eventType, sessionId, ...fields } }, window) => {
        // Input without a session goes to the conversation that the window shows. The check comes
        // before the focus case, so even a focus fails when there is neither.
        const id = sessionId ?? viewOf(window).owner;
        if (!id) throw new OperationError('The browser pane has not been created');
        if (eventType === 'focus') return;
        // Event names become operation names by their dashes: `open_tab` runs `open-tab`.
        if (eventType !== 'adopt_popup') return run(id, eventType.replaceAll('_', '-'), fields);
        // An adopted popup becomes an ordinary new tab with a fresh id, and only its address is
        // carried over.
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
      ({ params: { sessionId, open } }, window) => {
        // Read before `run` changes it. Opening a pane that was already open then sends no events
        // to the other windows.
        const wasOpen = paneOf(sessionId)?.paneOpen;
        const reply = run(sessionId, 'set-pane-open', { open });
        // Shutting closes the pane in each window that shows the conversation, the caller's
        // included. `close` stores a view again under its existing key, which adds no entry to the
        // map during the loop.
        for (const [id, { owner }] of views) {
          if (!open && owner === sessionId) close({ id });
          // The other windows show it too, if the conversation is on their screen.
          if (open && !wasOpen && id !== window.id) emitTo(id, 'norvo-browser-pane:open', { sessionId });
        }
        return reply;
      },
    ),

    browser_metal_pane_activate_session: command(
      params({ sessionId: sessionId.nullable() }),
      ({ params: { sessionId } }, window) => {
        viewOf(window).activeSessionId = sessionId;
        return { activeSessionId: sessionId };
      },
    ),
    browser_metal_pane_world_state: (_, window) => ({
      activeSessionId: viewOf(window).activeSessionId,
      sessions: browser.panes(),
    }),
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
      ({ params: { mode, seq } }, window) => {
        const view = viewOf(window);
        // A later command may arrive first.
        const applied = seq >= view.occlusion.seq;
        // Equal numbers are accepted. After `hidden` with 3, a `live` with 2 is refused, and the
        // reply says `applied: false` with `hidden` and 3, the state that holds.
        if (applied) view.occlusion = { mode, seq };
        draw(window);
        return { applied, ...view.occlusion };
      },
    ),

    browser_metal_pane_set_theme: command(params({ theme: ThemeSchema }), ({ params: { theme } }, window) => {
      viewOf(window).theme = theme;
      draw(window);
    }),
  };
};
