/**
 * The browser that the machine keeps for each conversation: its tabs, and whether clients show it. Pages run in this
 * computer's Chromium. Without Chromium, only their titles are read.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { type MachineBrowser, OperationError, type PaneSnapshot, type RecordStore } from '../contract';
import type { MachineEvents } from './events';
import { ERROR_PAGE, findChromium, PageBrowser, type PageNews } from './pageBrowser';

type Driver = 'user' | 'agent';

type Tab = {
  id: string;
  kind:
    | { type: 'web'; profileId: string; driver: Driver; presentable: string; targetId: string }
    | { type: 'app'; page: { url: string; pageKind: string } };
  state: { type: 'opening' | 'live' };
  title?: string;
  /** The tab's history, and the position of the current page in it. */
  visited: string[];
  at: number;
};

type Pane = {
  tabs: Tab[];
  activeTabId: string | null;
  closedTabIds: string[];
  open: boolean;
  presentation: { mode: 'docked' } | { mode: 'fullscreen'; tabId: string };
  /** Raised whenever the pane is opened, closed or shown in another way. */
  revision: number;
};

const KEY_PREFIX = 'machine/pane/';
const NEW_TAB = 'about:blank';
const CLOSED_MAX = 20;
const TITLE_WITHIN_MS = 3000;
const TITLE_MAX_CHARS = 65_536;

const tabId = z.string().min(1);
const appPage = z.object({ url: z.string(), pageKind: z.string() });

const CommandSchema = z.discriminatedUnion('command', [
  z.object({
    command: z.literal('open-tab'),
    tabId,
    kind: z
      .discriminatedUnion('type', [
        z.object({ type: z.literal('web') }),
        z.object({ type: z.literal('app'), page: appPage }),
      ])
      .default({ type: 'web' }),
    url: z.string().default(NEW_TAB),
  }),
  z.object({ command: z.literal('switch-tab'), tabId }),
  z.object({ command: z.literal('close-tab'), tabId }),
  z.object({ command: z.literal('dismiss-ended') }),
  /** Applies to the tab with this target, or else to the active tab. */
  z.object({ command: z.enum(['open', 'navigate']), targetId: z.string().nullish(), url: z.string() }),
  z.object({ command: z.enum(['go-back', 'go-forward', 'reload']), tabId }),
  z.object({ command: z.literal('set-driver'), tabId, driver: z.enum(['user', 'agent']) }),
  z.object({
    command: z.literal('set-presentation'),
    mode: z.enum(['docked', 'fullscreen']),
    tabId: tabId.nullish(),
  }),
  z.object({ command: z.literal('set-pane-open'), open: z.boolean() }),
]);
type Command = z.infer<typeof CommandSchema>;

const urlOf = ({ visited, at }: Tab) => visited[at] ?? NEW_TAB;

export class BrowserPanes implements MachineBrowser {
  /**
   * Identifies the connection over which the desktop host receives changes of the tabs. It lasts as long as the machine
   * runs.
   */
  readonly source = `panes-${randomUUID()}`;

  constructor(
    private readonly store: RecordStore,
    private readonly events: MachineEvents,
    private readonly readTitle = titleOfPage,
  ) {
    const chromium = findChromium();
    this.#browser = chromium ? new PageBrowser(chromium, (news) => this.#handleNews(news)) : null;
  }

  readonly #browser: PageBrowser | null;

  panes(): PaneSnapshot[] {
    return this.store
      .entries<Pane>(KEY_PREFIX)
      .map(([key, pane]) => snapshotOf(key.slice(KEY_PREFIX.length), pane));
  }

  run(sessionId: string, command: string, params: Record<string, unknown>) {
    const read = CommandSchema.safeParse({ ...params, command });
    if (!read.success) throw new OperationError(`${command}: ${read.error.issues[0]?.message}`);
    const pane = this.#pane(sessionId);
    const before = JSON.stringify([pane.open, pane.presentation]);
    const loading = this.#apply(pane, read.data);
    if (JSON.stringify([pane.open, pane.presentation]) !== before) pane.revision += 1;
    if (loading) loading.state = { type: 'opening' };
    this.#keep(sessionId, pane);
    if (loading) void this.#load(sessionId, loading);
    return { success: true, presentationRevision: pane.revision };
  }

  /** The address at which a client can watch and use a web page. */
  async viewerEndpoint(sessionId: string, targetId: string) {
    const tab = this.#pane(sessionId).tabs.find(
      ({ kind }) => kind.type === 'web' && kind.targetId === targetId,
    );
    if (!tab) throw new OperationError('The tab is closed');
    if (!this.#browser) return { available: false, reason: 'There is no Chromium on this computer' };
    return { available: true, webSocketDebuggerUrl: await this.#browser.watch(targetId, urlOf(tab)) };
  }

  async close(): Promise<void> {
    await this.#browser?.close();
  }

  /** Opens a page that the agent works in; returns the tab's id. */
  browse(sessionId: string, url: string, title: string): string {
    const pane = this.#pane(sessionId);
    const tab: Tab = {
      id: randomUUID(),
      kind: this.#webKind('agent'),
      state: { type: 'live' },
      title,
      visited: [url],
      at: 0,
    };
    pane.tabs.push(tab);
    pane.activeTabId = tab.id;
    this.#keep(sessionId, pane);
    return tab.id;
  }

  /** Lets the user use the page from now on. The tab may have been closed meanwhile. */
  release(sessionId: string, tabId: string): void {
    const isThere = this.#pane(sessionId).tabs.some(({ id }) => id === tabId);
    if (isThere) this.run(sessionId, 'set-driver', { tabId, driver: 'user' });
  }

  forget(sessionId: string): void {
    if (!this.store.get(KEY_PREFIX + sessionId)) return;
    this.store.delete(KEY_PREFIX + sessionId);
    this.events.paneDestroyed(sessionId);
  }

  #webKind(driver: Driver): Tab['kind'] {
    // The desktop host in a browser tab can't draw pages itself ("osr"), so the app shows them as a live picture.
    const presentable = this.#browser ? 'screencast' : 'osr';
    return { type: 'web', profileId: 'default', driver, presentable, targetId: randomUUID() };
  }

  #pane(sessionId: string): Pane {
    return (
      this.store.get<Pane>(KEY_PREFIX + sessionId) ?? {
        tabs: [],
        activeTabId: null,
        closedTabIds: [],
        open: false,
        presentation: { mode: 'docked' },
        revision: 0,
      }
    );
  }

  #keep(sessionId: string, pane: Pane): void {
    this.store.set(KEY_PREFIX + sessionId, pane);
    this.events.paneChanged(snapshotOf(sessionId, pane), this.source);
  }

  /** Changes the pane, and returns the tab that has to load a page now. */
  #apply(pane: Pane, command: Command): Tab | undefined {
    const find = (id: string): Tab => {
      const tab = pane.tabs.find((other) => other.id === id);
      if (!tab) throw new OperationError(`There is no tab ${id}`);
      return tab;
    };
    switch (command.command) {
      case 'open-tab': {
        if (pane.tabs.some(({ id }) => id === command.tabId)) return;
        const isApp = command.kind.type === 'app';
        const tab: Tab = {
          id: command.tabId,
          kind: command.kind.type === 'app' ? command.kind : this.#webKind('user'),
          state: { type: isApp ? 'live' : 'opening' },
          visited: [command.url],
          at: 0,
        };
        pane.tabs.push(tab);
        pane.activeTabId = tab.id;
        return isApp ? undefined : tab;
      }
      case 'switch-tab':
        pane.activeTabId = find(command.tabId).id;
        return;
      case 'close-tab': {
        const tab = find(command.tabId);
        const index = pane.tabs.indexOf(tab);
        if (tab.kind.type === 'web') void this.#browser?.closePage(tab.kind.targetId);
        pane.tabs.splice(index, 1);
        pane.closedTabIds = [...pane.closedTabIds, command.tabId].slice(-CLOSED_MAX);
        if (pane.activeTabId === command.tabId) {
          pane.activeTabId = (pane.tabs[index] ?? pane.tabs[index - 1])?.id ?? null;
        }
        if (pane.tabs.length === 0) pane.open = false;
        return;
      }
      case 'dismiss-ended':
        // Nothing to do: here no tab ends by itself.
        return;
      case 'open':
      case 'navigate': {
        const tab = pane.tabs.find(({ id, kind }) =>
          command.targetId
            ? kind.type === 'web' && kind.targetId === command.targetId
            : id === pane.activeTabId,
        );
        if (!tab) throw new OperationError('There is no tab to show it in');
        if (tab.kind.type === 'app') tab.kind = this.#webKind('user');
        tab.visited = [...tab.visited.slice(0, tab.at + 1), command.url];
        tab.at += 1;
        return tab;
      }
      case 'go-back':
      case 'go-forward':
      case 'reload': {
        const tab = find(command.tabId);
        const step = { 'go-back': -1, 'go-forward': 1, reload: 0 }[command.command];
        if (tab.visited[tab.at + step] === undefined) return;
        tab.at += step;
        return tab;
      }
      case 'set-driver': {
        const { kind } = find(command.tabId);
        if (kind.type === 'web') kind.driver = command.driver;
        return;
      }
      case 'set-presentation':
        pane.presentation =
          command.mode === 'fullscreen' && command.tabId
            ? { mode: 'fullscreen', tabId: find(command.tabId).id }
            : { mode: 'docked' };
        return;
      case 'set-pane-open':
        pane.open = command.open;
        return;
    }
  }

  /** Records that a page has changed its address, by a command or by itself. */
  #handleNews({ id: targetId, url, title }: PageNews): void {
    for (const { sessionId } of this.panes()) {
      const pane = this.#pane(sessionId);
      const tab = pane.tabs.find(({ kind }) => kind.type === 'web' && kind.targetId === targetId);
      if (!tab) continue;
      if (url.startsWith(ERROR_PAGE)) tab.title = undefined;
      // A redirect of the requested address is no second entry in the history.
      else if (tab.state.type === 'opening') tab.visited[tab.at] = url;
      else if (urlOf(tab) !== url) {
        tab.visited = [...tab.visited.slice(0, tab.at + 1), url];
        tab.at += 1;
      }
      Object.assign(tab, { title: title || tab.title, state: { type: 'live' } });
      this.#keep(sessionId, pane);
    }
  }

  async #load(sessionId: string, { id, ...requested }: Tab): Promise<void> {
    const url = urlOf({ id, ...requested });
    if (requested.kind.type === 'web' && this.#browser?.isOpen(requested.kind.targetId)) {
      return this.#browser.show(requested.kind.targetId, url);
    }
    const title = await this.readTitle(url);
    const pane = this.#pane(sessionId);
    const tab = pane.tabs.find((other) => other.id === id);
    // The user may have left the page or closed the tab meanwhile.
    if (!tab || urlOf(tab) !== url) return;
    Object.assign(tab, { title, state: { type: 'live' } });
    this.#keep(sessionId, pane);
  }
}

function snapshotOf(sessionId: string, pane: Pane): PaneSnapshot {
  return {
    sessionId,
    tabs: pane.tabs.map((tab, order) => ({
      id: tab.id,
      kind: tab.kind,
      state: tab.state,
      title: tab.title,
      url: urlOf(tab),
      order,
    })),
    activeTabId: pane.activeTabId,
    closedTabIds: pane.closedTabIds,
    failed: [],
    suspended: [],
    paneOpen: pane.open,
    presentation: pane.presentation,
    presentationRevision: pane.revision,
  };
}

/** Undefined for a page that has no title or doesn't answer. Clients then show its address. */
async function titleOfPage(url: string): Promise<string | undefined> {
  if (url.startsWith('chrome-error:')) return;
  try {
    const { body } = await fetch(url, { signal: AbortSignal.timeout(TITLE_WITHIN_MS) });
    let text = '';
    for await (const part of body?.pipeThrough(new TextDecoderStream()) ?? []) {
      text += part;
      const [, title] = /<title[^>]*>([^<]*)<\/title>/i.exec(text) ?? [];
      if (title !== undefined) return title.trim() || undefined;
      if (text.length > TITLE_MAX_CHARS) return;
    }
  } catch {
    // The tab stays, as a browser's does when it shows an error page.
  }
}
