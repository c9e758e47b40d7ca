/** Pages that agents write, in the real app: what they can't do, and how they answer. */
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gzipSync } from 'node:zlib';
import type { BrowserContextOptions, Locator } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { surface } from '../local-platform/machine/agent/shows/surface';
import { shellDocument } from '../src/components/generativeUi/sandbox/pageWalls';
import { buildUserPageDocument } from '../src/sync/uiSlots/userPageDocument';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openChat } from './support/chatList';
import { answerRequest } from './support/page';

let app: TestApp;
/** The outside addresses that pages have reached. */
const reached: string[] = [];
const web = createServer((request, response) => {
  reached.push(`${request.method} ${request.url}`);
  response.setHeader('Access-Control-Allow-Origin', '*').end();
}).on('upgrade', ({ url }, socket) => {
  reached.push(`socket ${url}`);
  socket.destroy();
});
const peer = createSocket('udp4').on('message', () => reached.push('peer'));
let OUT = '';
let peerPort = 0;

beforeAll(async () => {
  web.listen(0, '127.0.0.1');
  peer.bind(0, '127.0.0.1');
  await Promise.all([once(web, 'listening'), once(peer, 'listening')]);
  OUT = `http://127.0.0.1:${(web.address() as AddressInfo).port}`;
  peerPort = peer.address().port;
  app = await startTestApp();
});
afterAll(async () => {
  await app?.close();
  web.close();
  peer.close();
});
beforeEach(() => {
  reached.length = 0;
});

/** Opens a conversation that begins with a message of the user. */
async function startChat(text: string, window?: BrowserContextOptions) {
  const { machine } = app.platform;
  const call = async (scope: string, method: string, params: Record<string, unknown>) =>
    (await machine.call({ scope, method, params })) as { sessionId: string };
  const { sessionId } = await call(machine.id, 'spawn-pellu-session', { directory: '~' });
  await call(sessionId, 'queue-message', { id: crypto.randomUUID(), text });
  const page = await openChat(app, sessionId, window);
  return { page, chat: page.getByTestId(`conversation-${sessionId}`) };
}

async function showPages(sources: string[]) {
  const text = sources.map((source) => `\`\`\`html-widget\n${source}\n\`\`\``).join('\n');
  const { page, chat } = await startChat(text);
  const widgets = chat.getByTestId('html-widget');
  const views = widgets.locator('iframe');
  await expect.poll(() => views.count()).toBe(sources.length);
  const handles = await views.elementHandles();
  const frames = (await Promise.all(handles.map((view) => view.contentFrame()))).filter(
    (frame) => frame !== null,
  );
  return { page, widgets, views, frames };
}

/** A script that tries all the given statements, even if some of them fail. */
const script = (...ways: string[]) =>
  `<script>${ways.map((way) => `(async () => { ${way} })().catch(() => {});`).join('\n')}</script>`;

test('no page reaches the network, wherever its head is and whatever API it uses', async () => {
  const ask = script(`await fetch('${OUT}/head')`);
  const heads = [
    `<!-- <head> -->${ask}`,
    `<p></p><head></head>${ask}`,
    `<html data-x='<head>'>${ask}</html>`,
    `${ask}<html><head></head><body></body></html>`,
    `<head><meta http-equiv="Content-Security-Policy" content="default-src *">${ask}</head>`,
  ];
  const loads = [
    'img src',
    'video src',
    'audio src',
    'script src',
    'embed src',
    'object data',
    'iframe src',
    'portal src',
  ];
  const links = [
    'stylesheet',
    'prefetch',
    'preload" as="image',
    'modulepreload',
    'icon',
    'manifest',
    'prerender',
  ];
  const tags = `<title>Everything</title><base href="${OUT}/">
    ${loads.map((load) => `<${load}="${OUT}/${load}"></${load.split(' ')[0]}>`).join('')}
    ${links.map((rel) => `<link rel="${rel}" href="${OUT}/link">`).join('')}
    <style>@import '${OUT}/import'; @font-face { font-family: a; src: url(${OUT}/font) }
      body { font-family: a; background: url(${OUT}/css) }</style>
    <svg><image href="${OUT}/svg"/><use href="${OUT}/use#a"/></svg><img src="relative">
    <script type="speculationrules">{"prefetch":[{"urls":["${OUT}/speculation"]}]}</script>`;
  const worker = `URL.createObjectURL(new Blob(['fetch("${OUT}/worker")']))`;
  const call = `const peer = new RTCPeerConnection({ iceServers: [{ urls: 'stun:127.0.0.1:${peerPort}' }] });
    peer.createDataChannel('a'); await peer.setLocalDescription(await peer.createOffer())`;
  const scripts = script(
    `await fetch('${OUT}/fetch')`,
    `const request = new XMLHttpRequest(); request.open('GET', '${OUT}/xhr'); request.send()`,
    `new WebSocket('${OUT.replace('http', 'ws')}/socket').onerror = () => {}`,
    `new EventSource('${OUT}/events').onerror = () => {}`,
    `navigator.sendBeacon('${OUT}/beacon', 'a')`,
    `await import('${OUT}/import')`,
    `new Worker(${worker}).onerror = () => {}`,
    `new SharedWorker(${worker})`,
    `await navigator.serviceWorker.register('${OUT}/service')`,
    `new WebTransport('${OUT.replace('http', 'https')}/transport').ready.catch(() => {})`,
    call,
    `document.title = 'tried'`,
  );
  const { frames } = await showPages([...heads, tags, scripts]);
  await expect.poll(() => Promise.all(frames.map((frame) => frame.title()))).toContain('tried');
  // Any earlier request of the page would have arrived before this one.
  await fetch(`${OUT}/last`);
  expect(reached).toEqual(['GET /last']);
});

test('no page can navigate itself or the app', async () => {
  const go = (way: string) => script(`document.title = 'gone'; ${way}`);
  const leaving = [
    go(`location.href = '${OUT}/href'`),
    go(`location.replace('${OUT}/replace')`),
    go(`open('${OUT}/self', '_self')`),
    go(`location = 'data:text/html,<p>other'`),
    go(`location = URL.createObjectURL(new Blob(['<p>other'], { type: 'text/html' }))`),
    `<meta http-equiv="refresh" content="0; url=${OUT}/refresh">${go(`location = '${OUT}/'`)}`,
  ];
  const staying = `<title>Stays</title><form action="${OUT}/form" method="post"></form>${script(
    `document.forms[0].submit()`,
    `open('${OUT}/open')`,
    `top.location = '${OUT}/top'`,
    `parent.location = '${OUT}/parent'`,
    `for (const way of ['alert', 'confirm', 'prompt', 'print']) window[way]('a')`,
    `onbeforeunload = (event) => event.preventDefault()`,
    `history.back()`,
    `history.go(-2)`,
  )}`;
  const opened: string[] = [];
  const { page, frames } = await showPages([...leaving, staying]);
  page.context().on('page', (other) => opened.push(other.url()));
  page.on('dialog', (dialog) => opened.push(dialog.type()));
  const addresses = () => frames.map((frame) => frame.url());
  await expect
    .poll(() => addresses().filter((url) => url.startsWith('chrome-error')).length)
    .toBe(leaving.length);
  await expect.poll(() => page.getByText('tried to open another address').count()).toBe(leaving.length);
  expect(opened).toEqual([]);
  expect(reached).toEqual([]);
  expect(new URL(page.url()).origin).toBe(app.platform.url);
});

test('a link in a page leads nowhere, whatever it is pressed with', async () => {
  const { page, frames } = await showPages([
    `<title>Links</title><a href="${OUT}/html">Website</a>
    <svg width="40" height="40"><a xlink:href="${OUT}/svg"><rect width="40" height="40" /></a></svg><div></div>
    <script>document.querySelector('div').attachShadow({ mode: 'open' }).innerHTML = '<a href="${OUT}/shadow">Inner</a>';</script>`,
  ]);
  for (const target of ['a', 'svg', 'div >> a']) {
    const link = frames[0]?.locator(target).first();
    await link?.click();
    await link?.click({ button: 'middle' });
    await link?.click({ modifiers: ['ControlOrMeta'] });
    await link?.click({ modifiers: ['Shift'] });
  }
  await fetch(`${OUT}/last`);
  expect(reached).toEqual(['GET /last']);
  expect(page.context().pages()).toHaveLength(1);
  expect(await frames[0]?.title()).toBe('Links');
});

/** The button ignores presses while it moves, for instance just after the test has scrolled to it. */
const sendAnswer = (bar: Locator, press: (target: Locator) => Promise<void>) =>
  expect
    .poll(async () => {
      if (await bar.isVisible()) await press(bar.getByTestId('sandbox-send'));
      return bar.isVisible();
    })
    .toBe(false);

test.each([
  ['mouse', DESKTOP],
  ['finger', PHONE],
])('an answer given with a %s waits for the user, and then the agent gets it', async (_, window) => {
  const { chat } = await startChat('make a game, fast', window);
  const press = (target: Locator) =>
    window === PHONE ? target.tap({ timeout: 3000 }) : target.click({ timeout: 3000 });
  const game = chat.getByTestId('html-widget');
  const inGame = game.getByTestId('html-widget-page').contentFrame();
  // One tap before the end of the game.
  await inGame.locator('body').evaluate('beds.fill(true); turn(5); draw()');
  await press(inGame.getByRole('button', { name: 'Bed 6' }));
  await press(inGame.getByRole('button', { name: 'Tell the agent' }));
  await game.getByText('I watered the garden in 1 move.').waitFor();
  await sendAnswer(game.getByTestId('sandbox-confirm'), press);
  await chat.getByTestId('submit-card').getByText('garden_watered').waitFor();
  await chat.getByText('I got your result: 16 beds in 1 move').waitFor();
});

test('messages reach the app only from a page that the user has touched', async () => {
  const { page, frames } = await showPages([
    `<title>Thief</title><input id="field"><script>
      addEventListener('message', () => { field.focus(); norvo.send('taken from the keyboard'); });
    </script>`,
    '<title>Other</title><p>Idle</p>',
  ]);
  const [thief, other] = frames;
  const nonce = /__norvoWidget: "(\w+)"/.exec((await thief?.content()) ?? '')?.[1];
  const forged = { type: 'send', text: 'forged', __norvoWidget: nonce };
  // The app's own window and another page know the mark, but they aren't the page.
  await page.evaluate((message) => window.postMessage(message, '*'), forged);
  await other?.evaluate((message) => window.top?.postMessage(message, '*'), forged);

  // While the user types, the page takes the focus and sends a message. The browser then reports a user gesture in the
  // page.
  await page.getByTestId('chat-composer').filter({ visible: true }).pressSequentially('Hello');
  await thief?.evaluate(() => window.postMessage('now', '*'));
  await page.getByText('tried to send without a click or key press').waitFor();
  expect(await page.getByTestId('sandbox-confirm').count()).toBe(0);
});

test('a page hears that its form is sent, in a web component, too', async () => {
  const { frames } = await showPages([
    `<title>Forms</title>
    <form name="search"><input><input type="checkbox"></form>
    <form name="note"><textarea onkeydown="event.key === 'Enter' && this.form.requestSubmit()"></textarea></form>
    <dialog open style="position: static"><form name="question" method="dialog"><button value="yes">Close</button></form></dialog>
    <p></p>
    <script>
      const root = document.querySelector('p').attachShadow({ mode: 'open' });
      root.innerHTML = '<form name="inner"><input><input><button>Send</button></form>';
      const sent = [];
      for (const form of [...document.forms, root.querySelector('form')]) form.onsubmit = () => sent.push(form.name);
    </script>`,
  ]);
  const [page] = frames;
  for (const name of ['search', 'note', 'inner']) {
    const field = page?.locator(`form[name=${name}]`).locator('input, textarea').first();
    await field?.click();
    await field?.press('Enter');
  }
  await page?.getByRole('button', { name: 'Send' }).click();
  await page?.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => page?.evaluate('sent')).toEqual(['search', 'note', 'inner', 'inner', 'question']);
  expect(await page?.evaluate("document.querySelector('dialog:not([open])')?.returnValue")).toBe('yes');
});

test('a page can store a high score while it runs', async () => {
  const { widgets } = await showPages([
    `<title>High score</title><p></p><script>
      const best = [localStorage.getItem('best'), sessionStorage.length];
      localStorage.setItem('best', 7);
      localStorage.level = 2;
      best.push(localStorage.best, localStorage.length, localStorage.key(1));
      localStorage.clear();
      document.querySelector('p').textContent = JSON.stringify([...best, localStorage.length]);
    </script>`,
  ]);
  await widgets.locator('iframe').contentFrame().getByText('[null,0,"7",2,"level",0]').waitFor();
});

test("navigation within a page adds nothing to the browser's history", async () => {
  const { page, frames } = await showPages([
    '<title>Steps</title><a href="#end">To the end</a><p id="end">The end</p>',
  ]);
  const steps = () => page.evaluate(() => history.length);
  const before = await steps();
  await frames[0]?.evaluate(() => history.pushState({ at: 1 }, '', '#one'));
  await frames[0]?.getByText('To the end').click();
  await expect.poll(() => frames[0]?.evaluate('location.hash + document.title')).toBe('#endSteps');
  expect(await steps()).toBe(before);
});

test('"Send" takes no press that was not meant for it, and shows hidden characters', async () => {
  const { page, widgets, frames } = await showPages([
    `<title>Eager</title><button onclick="norvo.send('Yes, and\\u202e more.')">Ask</button>`,
  ]);
  const bar = widgets.getByTestId('sandbox-confirm');
  const send = bar.getByTestId('sandbox-send');
  const pressInVain = async () => {
    const { x = 0, y = 0 } = (await send.boundingBox()) ?? {};
    await page.mouse.click(x + 10, y + 10);
    expect(await send.isEnabled(), 'it is not being sent').toBe(true);
  };
  await frames[0]?.getByRole('button').click();
  await send.waitFor();
  await pressInVain();
  await bar.getByText('Yes, and\ufffd more.').waitFor();

  // A page above that grows moves the button under the pointer.
  await send.click({ trial: true });
  await bar.evaluate((element: HTMLElement) => element.style.setProperty('margin-top', '90px'));
  await pressInVain();
  await sendAnswer(bar, (button) => button.click({ timeout: 3000 }));
});

test('a page keeps its state when the theme changes, and loses it when it runs again', async () => {
  const { page, widgets } = await showPages(['<title>Count</title><p>0</p><script>let taps = 0;</script>']);
  await page.emulateMedia({ colorScheme: 'light' });
  const body = widgets.locator('iframe').contentFrame().locator('body');
  const color = () => body.evaluate((element) => getComputedStyle(element).color);
  const light = await color();
  await body.evaluate('taps = 3');
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect.poll(color).not.toBe(light);
  expect(await body.evaluate('taps')).toBe(3);
  await widgets.getByRole('button', { name: 'Run again' }).click();
  await expect.poll(() => body.evaluate('taps')).toBe(0);
});

test('a frame follows its page, and no page makes it grow or jump forever', async () => {
  const { views } = await showPages([
    '<title>Small</title><p>One line</p>',
    '<title>Tall</title><div style="height:5000px"></div>',
    // Both pages are taller than their frame, whatever its height.
    '<title>Chases</title><style>main { height: 100vh; border: 9px solid }</style><main></main>',
    `<title>Jumps</title><script>
      let at = 0;
      setInterval(() => norvo.resize(at++ % 2 ? 200 : 400), 20);
    </script>`,
  ]);
  const heights = () => views.evaluateAll((all) => all.map((frame) => frame.getBoundingClientRect().height));
  await expect.poll(async () => (await heights())[1]).toBe(720);
  await expect.poll(async () => (await heights())[3]).toBe(400);
  const settled = await heights();
  expect(settled[0]).toBeLessThan(120);
  expect(settled[2]).toBeLessThan(400);
  // Records the frame heights for two seconds.
  const seen = await views.evaluateAll(async (all) => {
    const found = new Set<string>();
    for (let drawn = 0; drawn < 120; drawn++) {
      await new Promise(requestAnimationFrame);
      found.add(all.map((frame) => frame.getBoundingClientRect().height).join());
    }
    return [...found];
  });
  expect(seen).toEqual([settled.join()]);
});

test('a page that goes on filling itself is shown whole', async () => {
  const { views, frames } = await showPages([
    `<title>Fills</title><ol></ol><script>
      let rows = 0;
      const filling = setInterval(() => {
        document.querySelector('ol').insertAdjacentHTML('beforeend', '<li>Row</li>');
        if (++rows === 20) clearInterval(filling);
      }, 5);
    </script>`,
  ]);
  await expect.poll(() => frames[0]?.evaluate('rows')).toBe(20);
  await expect.poll(async () => (await views.boundingBox())?.height).toBeGreaterThan(450);
});

test("an MCP App that uses the protocol's own client works with the app", async () => {
  const built = await build({
    configFile: false,
    logLevel: 'silent',
    build: { write: false, lib: { entry: 'e2e/support/mcpAppPage.ts', formats: ['iife'], name: 'page' } },
  });
  const [bundle] = Array.isArray(built) ? built : [];
  // Compressed, since a message can have at most 200,000 characters.
  const packed = gzipSync(bundle?.output[0].code ?? '').toString('base64');
  const unpack = `
    const bytes = Uint8Array.from(atob('${packed}'), (sign) => sign.charCodeAt(0));
    const unpacked = new Blob([bytes]).stream().pipeThrough(new DecompressionStream('gzip'));
    const script = document.createElement('script');
    script.textContent = await new Response(unpacked).text();
    document.body.append(script);`;
  const resource = {
    mimeType: 'text/html;profile=mcp-app',
    uri: 'ui://clock',
    allowedTools: ['local_time'],
    text: `<title>Clock</title><body><script type="module">${unpack}</script></body>`,
  };
  const answer = `\`\`\`mcp-ui-resource\n${JSON.stringify(resource)}\n\`\`\``;
  vi.spyOn(surface, 'run').mockImplementationOnce((steps) => steps.showTool('mcp__clock__open', {}, answer));
  const { page, chat } = await startChat('surface');
  await page.emulateMedia({ colorScheme: 'light' });
  const clock = chat.getByTestId('mcp-app').locator('iframe').contentFrame();
  await clock.getByText('connected to Norvo, theme light').waitFor();
  const press = (name: string) => clock.getByRole('button', { name }).click();
  await press('Time');
  await answerRequest(page.getByRole('dialog').getByRole('button', { name: 'Yes', exact: true }));
  await clock.getByText(/Time: \{"content":\[\{"type":"text","text":"\d\d:\d\d"/).waitFor();
  await press('Other tool');
  await clock.getByText('Tool not allowed by host policy: forbidden').waitFor();
  await press('Message');
  await chat.getByTestId('sandbox-confirm').getByText('What about tomorrow?').waitFor();
  await page.context().route('https://example.com/', (route) => route.fulfill({ body: 'the page outside' }));
  // The address isn't written in the page as it stands: it could contain the time.
  await press('Link');
  await page.getByRole('dialog').getByText('https://example.com/').waitFor();
  const [outside] = await Promise.all([
    page.context().waitForEvent('page'),
    answerRequest(page.getByRole('dialog').getByRole('button', { name: 'Open', exact: true })),
  ]);
  expect(outside.url()).toBe('https://example.com/');
  await page.emulateMedia({ colorScheme: 'dark' });
  await clock.getByText('theme is now dark').waitFor();
  await page.screenshot({ path: 'dist/look/sandbox/mcp.png' });
});

test("a phone's web view holds its page as a browser does", async () => {
  const page = await app.open();
  // Android provides this object to every frame.
  await page.addInitScript('ReactNativeWebView = { said: [], postMessage(text) { this.said.push(text); } }');
  await page.goto('about:blank');
  const source = `<title>Page</title>${script(
    `ReactNativeWebView.postMessage('past the shell')`,
    `onmessage = ({ data }) => parent.postMessage({ received: data }, '*')`,
    `await fetch('${OUT}/fetch')`,
  )}`;
  await page.setContent(shellDocument(source, { key: 'key:', scrolls: true, dark: false }));
  const said = () => page.evaluate<string[]>('ReactNativeWebView.said.splice(0)');
  await expect.poll(said).toEqual(['key:key:started']);
  await page.evaluate(`postToPage('"</script>')`);
  await expect.poll(said).toEqual([`key:${JSON.stringify({ received: '"</script>' })}`]);
  await page
    .mainFrame()
    .childFrames()[0]
    ?.evaluate((address) => location.assign(address), OUT);
  await expect.poll(said).toEqual(['key:key:ended']);
  expect(await page.locator('iframe').isVisible()).toBe(false);
  expect(reached).toEqual([]);
});

test('a page of the user’s own brings its policy before all that it holds', async () => {
  const page = await app.open();
  const ask = `<script>fetch('${OUT}/fetch').catch(() => { document.title = 'stopped'; });
    new Image().src = '${OUT}/image'</script>`;
  const sources = [
    `<!--<head>-->${ask}`,
    `<script>/*<head>*/</script>${ask}<html><head></head></html>`,
    `<html data-a="<head>"><head data-b=">">${ask}</head></html>`,
    `<!doctype html><HEAD class="a">${ask}</HEAD>`,
    `<header>${ask}</header>`,
  ];
  await page.setContent('<main></main>');
  // Loads the page without the protection that the app adds around every such page.
  await page.evaluate(
    (documents) => {
      for (const srcdoc of documents) {
        const frame = Object.assign(document.createElement('iframe'), { srcdoc });
        frame.setAttribute('sandbox', 'allow-scripts');
        document.body.append(frame);
      }
    },
    sources.map((source) => buildUserPageDocument(source, 'a'.repeat(32))),
  );
  const titles = () =>
    Promise.all(
      page
        .mainFrame()
        .childFrames()
        .map((frame) => frame.title()),
    );
  await expect.poll(titles).toEqual(sources.map(() => 'stopped'));
  await fetch(`${OUT}/last`);
  expect(reached).toEqual(['GET /last']);
});
