// @ts-check
/**
 * Runs in the page before the app. A tab that is opened at "/desktop" becomes a window of the desktop host, and
 * stays one when it is loaded again: there the app finds the bridge to the host. In other tabs this does nothing.
 */
(() => {
  const SECRET_KEY = 'desktop-secret';
  /** "link=…" in the address starts the window as the system does when such a link is opened. @type {string | null} */
  let launchLink = null;
  if (location.pathname === '/desktop') {
    const query = new URLSearchParams(location.search);
    launchLink = query.get('link');
    sessionStorage.setItem(SECRET_KEY, query.get('secret') ?? '');
    // Show the app's home, and take the secret out of the address bar.
    history.replaceState(null, '', '/');
    // The app's own setting, in its own format. Unless another server was chosen before, the app uses this platform.
    localStorage['server-config/custom-server-url'] ??= `s${location.origin}`;
  }
  const secret = sessionStorage.getItem(SECRET_KEY);
  if (!secret) return;

  // The app expects no browser pane on Linux. This host has one everywhere, so it doesn't tell that it runs there.
  if (/linux/i.test(navigator.userAgent)) {
    const userAgent = navigator.userAgent.replace(/X11; [^)]*/, 'NorvoHost');
    for (const [name, value] of Object.entries({ userAgent, platform: '', userAgentData: undefined })) {
      Object.defineProperty(navigator, name, { value });
    }
  }

  /** @typedef {{ result?: unknown, error?: string }} Answer */

  const windowId = Math.random().toString(36).slice(2);
  let lastId = 0;
  /** @type {Map<number, (data: unknown) => void>} */
  const callbacks = new Map();
  /** The event that each listening callback waits for. @type {Map<number, string>} */
  const listeners = new Map();
  /** The calls that are under way. @type {Map<number, (answer: Answer) => void>} */
  const calls = new Map();

  /** @param {(data: unknown) => void} callback */
  const transformCallback = (callback, once = false) => {
    const id = ++lastId;
    callbacks.set(id, (data) => {
      if (once) callbacks.delete(id);
      callback?.(data);
    });
    return id;
  };

  /** @param {string} _event @param {number} id */
  const unregisterListener = (_event, id) => {
    listeners.delete(id);
    callbacks.delete(id);
  };

  /** @param {string} command @param {Record<string, unknown>} args */
  const callHost = (command, args) =>
    new Promise((resolve, reject) => {
      const call = ++lastId;
      calls.set(call, ({ result, error }) => {
        calls.delete(call);
        if (error === undefined) resolve(result);
        else reject(error);
      });
      fetch(`/desktop/commands/${encodeURIComponent(command)}?secret=${secret}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ window: windowId, call, args }),
      })
        .then(async (response) => {
          // "Accepted" means that the answer comes with the events.
          if (response.status !== 202) calls.get(call)?.(await response.json());
        })
        .catch((error) => calls.get(call)?.({ error: `${command}: ${error.message}` }));
    });

  /** @typedef {{ type: string, key: string, label?: string, disabled?: boolean, checked?: boolean, items?: MenuEntry[] }} MenuEntry */

  /** @param {MenuEntry} entry @param {(key: string) => void} choose @returns {HTMLElement} */
  const menuRow = ({ type, key, label = '', disabled = false, checked, items = [] }, choose) => {
    if (type === 'separator') return document.createElement('hr');
    if (type === 'submenu') {
      const group = document.createElement('details');
      const title = Object.assign(document.createElement('summary'), { textContent: label });
      title.style.padding = '4px 12px';
      group.append(title, ...items.map((item) => menuRow(item, choose)));
      return group;
    }
    const textContent = checked ? `✓ ${label}` : label;
    const row = Object.assign(document.createElement('button'), { role: 'menuitem', textContent, disabled });
    row.style.cssText =
      'display: block; width: 100%; padding: 4px 12px; border: 0; background: none; font: inherit; text-align: start';
    row.onclick = () => choose(key);
    return row;
  };

  /**
   * A browser tab can't open a system menu, so it shows a plain one made of HTML elements.
   *
   * @param {{ x?: number, y?: number, entries?: MenuEntry[] }} request
   */
  const showSystemMenu = ({ x, y, entries = [] }) =>
    new Promise((resolve) => {
      const menu = Object.assign(document.createElement('dialog'), { id: 'system-menu', role: 'menu' });
      menu.style.cssText = `margin: 0; padding: 4px 0; border: 1px solid GrayText; border-radius: 6px; font: menu; width: max-content; left: ${x}px; top: ${y}px; translate: min(0px, 100vw - 100% - ${x}px) min(0px, 100vh - 100% - ${y}px)`;
      menu.append(...entries.map((entry) => menuRow(entry, (key) => menu.close(key))));
      // A press outside the menu's content has the dialog itself as its target.
      menu.onpointerdown = ({ target }) => target === menu && menu.close();
      menu.onclose = () => {
        menu.remove();
        resolve(menu.returnValue || null);
      };
      document.body.appendChild(menu).showModal();
    });

  /**
   * @typedef {{ id: string, title?: string, url: string, kind: { presentable?: string, page?: { pageKind: string } } }} Tab
   * @typedef {{ sessionId: string, activeTabId: string | null, tabs: Tab[] }} Pane
   * @typedef {{ rect: { x: number, y: number, w: number, h: number }, pane: Pane, theme: { background?: string, text?: string } }} PlacedPane
   */

  /** @type {PlacedPane | null} */
  let placed = null;
  /** @type {Promise<string> | undefined} */
  let newTabPage;

  /**
   * A browser tab can't draw another page over its own as a desktop host does, so it shows the name of that page.
   *
   * @param {PlacedPane | null} next
   */
  const drawPane = (next) => {
    placed = next;
    document.getElementById('native-pane')?.remove();
    const tab = next?.pane.tabs.find(({ id }) => id === next.pane.activeTabId);
    // The app itself shows pages that run in Chromium.
    if (!next || !tab || tab.kind.presentable === 'screencast') return;
    const { rect, theme } = next;
    const [x, y, w, h] = [rect.x, rect.y, rect.w, rect.h].map((px) => px / devicePixelRatio);
    const view = Object.assign(document.createElement('div'), { id: 'native-pane' });
    view.style.cssText = `position: fixed; left: ${x}px; top: ${y}px; width: ${w}px; height: ${h}px; box-sizing: border-box; padding: 24px; display: grid; place-content: center; gap: 8px; text-align: center; overflow: hidden; overflow-wrap: anywhere; font: 14px/1.5 system-ui; text-wrap: balance; background: ${theme.background ?? 'Canvas'}; color: ${theme.text ?? 'CanvasText'}`;
    if (tab.kind.page?.pageKind === 'launcher') {
      // The shadow root keeps the page's styles away from the app.
      const root = view.attachShadow({ mode: 'open' });
      view.style.padding = '0';
      view.style.placeContent = 'stretch';
      newTabPage ??= fetch(tab.url).then((response) => response.text());
      void newTabPage.then((html) => {
        root.innerHTML = html;
      });
      return document.body.append(view);
    }
    const title = Object.assign(document.createElement('strong'), { textContent: tab.title ?? tab.url });
    const note = document.createElement('span');
    note.textContent = 'The desktop app shows this page here. A browser tab can only name it.';
    view.append(title, note);
    if (/^https?:/.test(tab.url)) {
      const link = { href: tab.url, target: '_blank', rel: 'noopener', textContent: tab.url };
      const anchor = Object.assign(document.createElement('a'), link);
      anchor.style.color = 'inherit';
      view.append(anchor);
    }
    document.body.append(view);
  };

  /** @typedef {{ title?: string, url: string }} Suggestion */

  /** @param {string} key */
  const shared = (key) => JSON.parse(localStorage.getItem(key) ?? 'null');

  /**
   * Must count and order the suggestions as the app does: the arrow keys move through both lists.
   *
   * @param {string} typed
   */
  const suggestionsFor = (typed) => {
    const needle = typed.toLowerCase();
    /** @type {Map<string, string>} */
    const found = new Map();
    /** @type {Suggestion[]} */
    const pages = [
      ...(shared('norvo.cefOmniboxTabs') ?? []),
      ...(shared('norvo.cefOmniboxHistory.v1') ?? []),
    ];
    for (const { url, title = url } of pages) {
      if (!found.has(url) && `${title}\n${url}`.toLowerCase().includes(needle)) found.set(url, title);
    }
    const isAddress = !/\s/.test(typed) && /:\/\/|\./.test(typed);
    const url = isAddress && !typed.includes('://') ? `https://${typed}` : typed;
    const last = isAddress ? `Go to ${typed.replace(/^https?:\/\//, '')}` : `Search for “${typed}”`;
    const rows = [...found].map(([url, title]) => ({ url, title }));
    return [...rows, ...(isAddress && found.has(url) ? [] : [{ url, title: last }])].slice(0, 6);
  };

  const hideSuggestions = () => document.getElementById('native-suggestions')?.remove();

  /**
   * Shows the suggestions under the pane's address bar. A choice reaches the app as if it came from another window.
   *
   * @param {any} params
   */
  const showSuggestions = ({ rect }) => {
    hideSuggestions();
    const theme = shared('norvo.cefTheme') ?? {};
    const list = Object.assign(document.createElement('div'), { id: 'native-suggestions', role: 'listbox' });
    list.style.cssText = `position: fixed; left: ${rect.x / devicePixelRatio}px; top: ${rect.y / devicePixelRatio + 4}px; width: ${rect.w / devicePixelRatio}px; z-index: 2000; box-sizing: border-box; padding: 4px; border-radius: 12px; font: 13px system-ui; color: ${theme.text ?? 'CanvasText'}; background: ${theme.surface ?? 'Canvas'}; box-shadow: 0 8px 28px #0003, 0 0 0 1px ${theme.divider ?? '#8884'}`;
    const selected = Number(localStorage.getItem('norvo.omniboxSel'));
    for (const [index, { title, url }] of suggestionsFor(
      (localStorage.getItem('norvo.omniboxQuery') ?? '').trim(),
    ).entries()) {
      const row = Object.assign(document.createElement('div'), { role: 'option', textContent: title });
      row.style.cssText = `height: 36px; line-height: 36px; padding: 0 10px; border-radius: 9px; overflow: hidden; white-space: nowrap; text-overflow: ellipsis; cursor: default; background: ${index === selected ? (theme.surfaceHighest ?? '#8883') : 'none'}`;
      // Keeps the focus in the address field.
      row.onpointerdown = (event) => event.preventDefault();
      row.onmousedown = (event) => event.preventDefault();
      row.onclick = () => {
        const choice = { key: 'norvo.omniboxNav', newValue: JSON.stringify({ url }) };
        window.dispatchEvent(new StorageEvent('storage', choice));
      };
      list.append(row);
    }
    document.body.append(list);
  };

  /** The tab that was last shown over the whole screen, by conversation. @type {Map<string, string | undefined>} */
  const presented = new Map();

  /**
   * A host opens a window for the page. Here the app's picture of the page fills the screen.
   *
   * @param {any} pane
   */
  const followPresentation = ({ sessionId, presentation }) => {
    const before = presented.get(sessionId);
    presented.set(sessionId, presentation?.tabId);
    if (!presentation?.tabId || presentation.tabId === before) return;
    const picture = document.querySelector('[data-testid=browser-screencast]');
    if (!picture) return;
    const dock = () => {
      if (document.fullscreenElement) return;
      document.removeEventListener('fullscreenchange', dock);
      void callHost('browser_metal_pane_set_presentation', { params: { sessionId, mode: 'docked' } });
    };
    // The browser refuses without a recent press.
    picture.requestFullscreen().then(() => document.addEventListener('fullscreenchange', dock), dock);
  };

  const events = new EventSource(`/desktop/events/${windowId}?secret=${secret}`);
  events.onmessage = (message) => {
    const { event, payload, callback, call, data } = JSON.parse(message.data);
    // Loading the page again is the closest that a browser tab comes to a restart of the host.
    if (event === 'desktop-host:restart') location.reload();
    if (event === 'desktop-host:pane') drawPane(payload);
    if (event === 'norvo-browser-pane:tabs-sync') followPresentation(payload.payload);
    if (
      placed &&
      event === 'norvo-browser-pane:tabs-sync' &&
      payload.payload.sessionId === placed.pane.sessionId
    ) {
      drawPane({ ...placed, pane: payload.payload });
    }
    calls.get(call)?.(data);
    callbacks.get(callback)?.(data);
    for (const [id, name] of listeners) {
      // Each callback gets its own microtask, so that one that throws doesn't stop the others.
      if (name === event) queueMicrotask(() => callbacks.get(id)?.({ event, id, payload }));
    }
  };
  events.onerror = () => {
    for (const answer of calls.values()) answer({ error: 'The connection to the desktop host was lost' });
  };

  Object.assign(window, {
    isTauri: true,
    __TAURI_INTERNALS__: {
      metadata: {
        currentWindow: { label: 'main' },
        currentWebview: { windowLabel: 'main', label: 'main' },
      },
      transformCallback,
      unregisterCallback: (/** @type {number} */ id) => callbacks.delete(id),
      /** @param {string} command @param {Record<string, unknown>} args */
      async invoke(command, args = {}) {
        // A real host also takes paths.
        if (command === 'open_url' && String(args.url).startsWith('/')) {
          return callHost('reveal_in_folder', { path: args.url });
        }
        // The system's browser is this one. Without an opener the new tab is no window of the host.
        if (command === 'open_url') return void open(String(args.url), '_blank', 'noopener');
        if (command === 'plugin:deep-link|get_current' && launchLink) return [launchLink];
        if (command === 'show_context_menu') return showSystemMenu(args);
        if (command === 'browser_metal_pane_omnibox_show') return showSuggestions(args.params);
        if (command === 'browser_metal_pane_omnibox_hide') return hideSuggestions();
        if (command === 'plugin:event|unlisten') return;
        if (command !== 'plugin:event|listen') return callHost(command, args);
        listeners.set(Number(args.handler), String(args.event));
        return args.handler;
      },
    },
    __TAURI_EVENT_PLUGIN_INTERNALS__: { unregisterListener },
  });
})();
