/*
 * Tests the desktop host from a window's side, through the Tauri API, against one real platform
 * that is started once for the whole file. Opening a tab at the desktop address sets up the window
 * whose `invoke` and `listen` the tests then use. Threads, faults and log lines live on from test
 * to test, so each test makes its own thread and looks only for what it caused. Events arrive on
 * their own time, which is why most checks on them poll.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Channel, invoke } from '@tauri-apps/api/core';
import { emit, listen } from '@tauri-apps/api/event';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { type LocalPlatform, startLocalPlatform } from '..';
import { openTab } from './testTab';

const folder = mkdtempSync(join(tmpdir(), 'desktop-'));
/**
 * Collects the platform's log for the whole file. Tests filter it by a text of their own instead
 * of counting all lines.
 */
const lines: string[] = [];
let platform: LocalPlatform;

beforeAll(async () => {
  // A minimal page in place of the built app. It must exist before the platform starts with this
  // folder as its `webFolder`.
  writeFileSync(join(folder, 'index.html'), '<head><script>startApp()</script></head>');
  platform = await startLocalPlatform({
    folder: join(folder, 'state'),
    webFolder: folder,
    log: (line) => lines.push(line),
  });
});
// The platform closes first because its state lies inside the folder. The retries cover files that
// are still held for a moment.
afterAll(async () => {
  await platform.close();
  rmSync(folder, { recursive: true, maxRetries: 10 });
});

/**
 * The path and query of the desktop address, secret included, without the origin that `openTab`
 * takes separately.
 */
const desktopPath = () => platform.desktopUrl.slice(platform.url.length);

/** Collects the payloads of an event from now on. */
async function collectEvents(event: string): Promise<unknown[]> {
  // Returned while still growing: the listener keeps pushing to it, so a test can poll the same
  // array.
  const received: unknown[] = [];
  await listen(event, ({ payload }) => received.push(payload));
  return received;
}

test('a tab that is opened at "/desktop" is a desktop window from then on; others are left alone', async () => {
  const opened = await openTab(platform.url, desktopPath());
  // The window ends up at `/`, so neither the desktop path nor its secret stays in the address.
  expect([opened.window.isTauri, opened.path]).toEqual([true, '/']);
  expect(opened.local['server-config/custom-server-url']).toBe(`s${platform.url}`);

  // Handing over the first tab's session storage stands for a reload. It alone makes this a
  // desktop window, as the path carries no secret.
  const reloaded = await openTab(platform.url, '/session/1', opened.session);
  expect([reloaded.window.isTauri, reloaded.path]).toEqual([true, '/session/1']);

  // Without that session storage, the tab gets no window globals and no stored server address.
  const other = await openTab(platform.url, '/');
  expect([other.window, { ...other.local }]).toEqual([{}, {}]);
});

// The queries are functions because this table is built before `beforeAll` has run, when
// `platform` is still unset.
test.each([
  ['a program without the secret', () => '', {}],
  ['a program with a wrong secret', () => '?secret=guess', {}],
  [
    'a page of another port, even with the secret,',
    () => new URL(platform.desktopUrl).search,
    { Origin: 'http://localhost:3000' },
  ],
])('%s can neither call nor listen', async (_, query, headers) => {
  const body = JSON.stringify({ window: 'w', call: 1, args: { method: 'list-sessions' } });
  const called = await fetch(`${platform.url}/desktop/commands/norvo_host_ipc${query()}`, {
    method: 'POST',
    headers,
    body,
  });
  // Both entrances are tried, since the event stream is a separate request from the commands.
  const subscribed = await fetch(`${platform.url}/desktop/events/w${query()}`, { headers });
  expect([called.status, subscribed.status]).toEqual([403, 403]);
});

test('the address without its secret says what is missing, and an open window outlives a restart', async () => {
  const bare = await fetch(`${platform.url}/desktop`);
  expect([bare.status, await bare.text()]).toEqual([403, expect.stringContaining('the whole address')]);
  await platform.restart();
  // The address from before the restart has to work again, with the same secret. It is polled
  // because the server may need a moment to answer.
  await vi.waitFor(async () => expect((await fetch(platform.desktopUrl)).status).toBe(200));
});

describe('a desktop window', () => {
  // A new tab for each test, so that no window state, such as the owner of a pane, comes from an
  // earlier one.
  beforeEach(async () => {
    await openTab(platform.url, desktopPath());
  });

  test('fails by its name a command that the host does not know, and logs it once', async () => {
    await expect(invoke('show_fireworks')).rejects.toContain('show_fireworks');
    await expect(invoke('show_fireworks')).rejects.toContain('show_fireworks');
    // Two failing calls, one log line: the host reports an unknown command only the first time.
    expect(lines.filter((line) => line.includes('show_fireworks'))).toHaveLength(1);
  });

  test('receives the events of the machine and of other windows until it stops listening', async () => {
    const sessions = await collectEvents('local-session:session-upsert');
    const links: unknown[] = [];
    const stop = await listen('deep-link://new-url', ({ payload }) => links.push(payload));
    // A second listener on the same event, which outlives the first. Once it has received the
    // second event, the missing entry in `links` shows that `stop` worked and not that the event
    // was late.
    const later = await collectEvents('deep-link://new-url');

    const { thread } = await onMachine<{ thread: { id: string } }>('create-thread');
    await emit('deep-link://new-url', 'norvo://settings');
    await vi.waitFor(() => expect(later).toEqual(['norvo://settings']));
    stop();
    // An event without a payload arrives as null.
    await emit('deep-link://new-url');
    await vi.waitFor(() => expect(later).toEqual(['norvo://settings', null]));
    expect(links).toEqual(['norvo://settings']);
    expect(sessions).toMatchObject([{ session: { id: thread.id } }]);
  });

  test('reaches the daemon with the scope beside the method, in front of it or left out', async () => {
    const { id } = platform.machine;
    // All three forms must lead to the same scope. In the second, the part before the colon is the
    // id; in the third, the daemon falls back to its own machine's id.
    for (const call of [
      { method: 'get-local-host-info', scopeId: id },
      { method: `${id}:get-local-host-info`, scopeId: null },
      { method: 'get-local-host-info', scopeId: null },
    ]) {
      expect(await invoke('norvo_host_ipc', { ...call, params: {} })).toMatchObject({ machineId: id });
    }
  });

  test('streams the reply to a message, and the call ends after it', async () => {
    const { thread } = await onMachine<{ thread: { id: string } }>('create-thread');
    const send = async () => {
      const events: string[] = [];
      // Repeated events are folded into one, because the number of text pieces in a reply is not
      // what is tested. Three `text-delta` in a row count once.
      const onEvent = new Channel<{ event: string }>(({ event }) => {
        if (event !== events.at(-1)) events.push(event);
      });
      await invoke('send_message_local', {
        sessionId: thread.id,
        localId: 'message-1',
        text: 'fast',
        displayText: null,
        onEvent,
      });
      return events;
    };
    const answered = ['delivered', 'stream-start', 'text-delta', 'stream-end', 'finished'];
    // This run also proves that the call waits for the end of the turn: `finished` is already in
    // the list when `invoke` returns.
    expect(await send()).toEqual(answered);
    // The machine already has this message.
    expect(await send()).toEqual([]);
  });

  test('controls the browser of a conversation, and reports it over the current connection', async () => {
    const source = await invoke('browser_pane_subscription_source');
    const news = (await collectEvents('norvo-browser-pane:tabs-sync')) as {
      paneSource: string;
      payload: object;
    }[];
    const closed = await collectEvents('norvo-browser-pane:native-closed');
    const { thread } = await onMachine<{ thread: { id: string } }>('create-thread');
    const sessionId = thread.id;
    // Fields in `params` come last and can replace the session id, which the next call uses to
    // send null.
    const pane = <T = object>(command: string, params: object = {}) =>
      invoke<T>(`browser_metal_pane_${command}`, { params: { sessionId, ...params } });

    // No pane has been created in this window, so there is no owner to fall back on, and even a
    // focus is refused.
    await expect(pane('send_input', { sessionId: null, eventType: 'focus' })).rejects.toContain(
      'has not been created',
    );
    // The new conversation has no tab yet, so there is nothing to attach to.
    expect(await pane('attach_session')).toEqual({ attachable: false, reason: 'No browser target' });
    await pane('create');
    // The desktop address without its secret serves a page with a known title, which the first tab
    // has to report below.
    const url = `${platform.url}/desktop`;
    expect(await pane('ensure_session', { url })).toMatchObject({ attachable: true, url });
    await pane('send_input', { eventType: 'open_tab', tabId: 'second', url: 'http://localhost:1/' });
    // A page that doesn't answer has no title, and its tab stays.
    await vi.waitFor(() =>
      expect(news.at(-1)).toMatchObject({
        paneSource: source,
        payload: {
          activeTabId: 'second',
          tabs: [
            { title: 'This address is not complete', state: { type: 'live' }, order: 0 },
            { id: 'second', state: { type: 'live' }, order: 1 },
          ],
        },
      }),
    );

    // The revision has to rise by exactly one between opening and shutting.
    const opened = await pane<{ presentationRevision: number }>('set_session_pane_open', { open: true });
    const shut = await pane<{ presentationRevision: number }>('set_session_pane_open', { open: false });
    expect(shut.presentationRevision).toBe(opened.presentationRevision + 1);
    // The window learns of the closing a moment after the command has returned, hence the polling.
    await vi.waitFor(() => expect(closed).toEqual([{ sessionId }]));
    const { sessions } = await invoke<{ sessions: object[] }>('browser_metal_pane_world_state');
    // The world state and the last event must describe the same pane, and no other conversation
    // has one.
    expect(sessions).toEqual([news.at(-1)?.payload]);
  });

  test('sends requests only to its own server', async () => {
    const request = (endpoint: string) =>
      invoke('norvo_cloud_http_request', {
        args: { endpoint, path: '/v1/machines', method: 'GET', headers: {} },
      });
    // The request carries no token, so a 401 shows that it reached the server and that an error
    // status is returned as an answer, not thrown.
    expect(await request(platform.url)).toMatchObject({ status: 401 });
    await expect(request('http://127.0.0.1:1')).rejects.toContain(platform.url);
  });

  describe('signed in', () => {
    let accessToken: string;
    // Keeps presenting the token from the sign-in, even after a renewal has replaced it.
    const renew = () =>
      invoke<{ accessToken: string }>('norvo_auth_force_refresh_now', { presentedAccessToken: accessToken });

    beforeEach(async () => {
      const { email, password } = platform.account;
      const answer = await fetch(`${platform.url}/v1/auth/login`, {
        method: 'POST',
        body: JSON.stringify({ email, password }),
      });
      const tokens = await answer.json();
      accessToken = tokens.accessToken;
      // Both times lie just after the epoch, so the stored tokens count as long expired.
      const times = { accessExpiresAtMs: 1, refreshExpiresAtMs: 2 };
      await invoke('norvo_auth_save_credentials', { args: { ...tokens, ...times, serverUrl: platform.url } });
    });

    test('gets new tokens that all windows share', async () => {
      const events = await collectEvents('local-auth-event');
      // Two renewals at once with the same old token must give one new pair, as two windows would
      // ask for it.
      const [first, second] = await Promise.all([renew(), renew()]);
      expect(first.accessToken).not.toBe(accessToken);
      // A third renewal, still with the old token, gets that pair too and doesn't rotate again.
      expect([second, await renew(), await invoke('norvo_auth_get_credentials')]).toEqual([
        first,
        first,
        { ...first, issuerMissing: false },
      ]);
      // One event for three renewals.
      await vi.waitFor(() => expect(events).toEqual([{ type: 'auth-tokens-rotated', ...first }]));
    });

    test('is signed out when the server refuses for good, and only then', async () => {
      const events = await collectEvents('local-auth-event');
      const to = '/v1/auth/refresh';
      // A 503 is a passing failure: the renewal fails without the marker of a final refusal. The
      // next renewal below can still present the tokens.
      await platform.faults.cause({ answer: { to, status: 503 } });
      await expect(renew()).rejects.not.toContain('refresh terminal:');
      // A 401 with this error code is final. The credentials are gone afterwards, and the window
      // is told to sign in.
      await platform.faults.cause({ answer: { to, status: 401, body: { error: 'refresh_token_revoked' } } });
      await expect(renew()).rejects.toContain('refresh terminal:');
      expect(await invoke('norvo_auth_get_credentials')).toBeNull();
      await vi.waitFor(() => expect(events).toEqual([{ type: 'auth-require-login' }]));
    });

    test('keeps the tokens from another server', async () => {
      // With another server set, the credentials are hidden but not deleted. Setting it back to
      // null brings the same token into view.
      await invoke('norvo_auth_set_server_url', { serverUrl: 'https://other.example' });
      expect(await invoke('norvo_auth_get_credentials')).toBeNull();
      await invoke('norvo_auth_set_server_url', { serverUrl: null });
      expect(await invoke('norvo_auth_get_credentials')).toMatchObject({ accessToken });
    });
  });
});

/**
 * Calls the daemon with no scope, which addresses the machine itself, and with no parameters.
 */
function onMachine<T>(method: string): Promise<T> {
  return invoke<T>('norvo_host_ipc', { method, scopeId: null, params: {} });
}
