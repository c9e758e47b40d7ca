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
    // The app's router begins at its home, and the secret leaves the address bar.
    history.replaceState(null, '', '/');
    // The app's own setting, in its own form: without a server that was chosen before, this platform is the server.
    localStorage['server-config/custom-server-url'] ??= `s${location.origin}`;
  }
  const secret = sessionStorage.getItem(SECRET_KEY);
  if (!secret) return;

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
   * A tab can't ask the system for a menu, and shows a plain one of the browser's parts.
   * @param {{ x?: number, y?: number, entries?: MenuEntry[] }} request
   */
  const showSystemMenu = ({ x, y, entries = [] }) =>
    new Promise((resolve) => {
      const menu = Object.assign(document.createElement('dialog'), { id: 'system-menu', role: 'menu' });
      menu.style.cssText = `margin: 0; padding: 4px 0; border: 1px solid GrayText; border-radius: 6px; font: menu; width: max-content; left: ${x}px; top: ${y}px; translate: min(0px, 100vw - 100% - ${x}px) min(0px, 100vh - 100% - ${y}px)`;
      menu.append(...entries.map((entry) => menuRow(entry, (key) => menu.close(key))));
      // The window around it counts as the dialog itself.
      menu.onpointerdown = ({ target }) => target === menu && menu.close();
      menu.onclose = () => {
        menu.remove();
        resolve(menu.returnValue || null);
      };
      document.body.appendChild(menu).showModal();
    });

  const events = new EventSource(`/desktop/events/${windowId}?secret=${secret}`);
  events.onmessage = (message) => {
    const { event, payload, callback, call, data } = JSON.parse(message.data);
    // The nearest that a tab comes to a restart of the host.
    if (event === 'desktop-host:restart') location.reload();
    calls.get(call)?.(data);
    callbacks.get(callback)?.(data);
    for (const [id, name] of listeners) {
      // Each on its own: a listener that throws must not keep the others from hearing.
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
        // The system's browser is this one. Without an opener the new tab is no window of the host.
        if (command === 'open_url') return void open(String(args.url), '_blank', 'noopener');
        if (command === 'plugin:deep-link|get_current' && launchLink) return [launchLink];
        if (command === 'show_context_menu') return showSystemMenu(args);
        if (command === 'plugin:event|unlisten') return;
        if (command !== 'plugin:event|listen') return callHost(command, args);
        listeners.set(Number(args.handler), String(args.event));
        return args.handler;
      },
    },
    __TAURI_EVENT_PLUGIN_INTERNALS__: { unregisterListener },
  });
})();
