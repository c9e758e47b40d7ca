/** A minimal browser tab for the tests of the desktop host. */
import { runInNewContext } from 'node:vm';
import { vi } from 'vitest';

export type TestTab = {
  window: { isTauri?: boolean };
  /** The part of the address after the server. */
  path: string;
  session: Storage;
  local: Storage;
};

/**
 * Runs the page's first script with the browser features that it needs. The bridge's library then talks to this tab.
 */
export async function openTab(url: string, path: string, session = storage()): Promise<TestTab> {
  const page = await (await fetch(url + path, { headers: { Accept: 'text/html' } })).text();
  const [, script = ''] = /<script>(.*?)<\/script>/s.exec(page) ?? [];
  const tab: TestTab = { window: {}, path, session, local: storage() };
  let connected = Promise.resolve();

  class EventSource {
    onmessage = (_message: { data: string }) => {};
    onerror = () => {};
    constructor(address: string) {
      connected = new Promise((resolve) => {
        void this.#read(address, resolve);
      });
    }
    async #read(address: string, opened: () => void) {
      const { body } = await fetch(url + address);
      let text = '';
      try {
        for await (const part of body?.pipeThrough(new TextDecoderStream()) ?? []) {
          const messages = (text + part).split('\n\n');
          text = messages.pop() ?? '';
          for (const message of messages) this.onmessage({ data: message.replace('data: ', '') });
          opened();
        }
      } catch {
        this.onerror();
      }
    }
  }

  runInNewContext(script, {
    window: tab.window,
    location: new URL(path, url),
    navigator: { userAgent: '' },
    document: { getElementById: () => null },
    URLSearchParams,
    history: {
      replaceState: (_state: null, _title: string, next: string) => Object.assign(tab, { path: next }),
    },
    sessionStorage: tab.session,
    localStorage: tab.local,
    fetch: (address: string, request: RequestInit) =>
      fetch(url + address, { ...request, headers: { ...request.headers, Origin: url } }),
    EventSource,
    queueMicrotask,
  });
  vi.stubGlobal('window', tab.window);
  await connected;
  return tab;
}

function storage(): Storage {
  return Object.create({
    getItem(this: Record<string, string>, key: string) {
      return this[key] ?? null;
    },
    setItem(this: Record<string, string>, key: string, value: string) {
      this[key] = value;
    },
  });
}
