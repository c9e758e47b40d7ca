/** Pages of agents and plugins get only the keys that the user means for them. */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openChat, openEmptyConversation, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

/** Opens a conversation with these pages in its first message. */
async function showPages(sources: string[]) {
  const { machine } = app.platform;
  const spawn = { scope: machine.id, method: 'spawn-pellu-session', params: { directory: '~' } };
  const { sessionId } = (await machine.call(spawn)) as { sessionId: string };
  const text = sources.map((source) => `\`\`\`html-widget\n${source}\n\`\`\``).join('\n');
  await machine.call({
    scope: sessionId,
    method: 'queue-message',
    params: { id: crypto.randomUUID(), text },
  });
  const page = await openChat(app, sessionId);
  const widgets = page.getByTestId(`conversation-${sessionId}`).getByTestId('html-widget');
  await widgets.nth(sources.length - 1).waitFor();
  const pageOf = (at: number) => widgets.nth(at).locator('iframe').contentFrame();
  return { page, widgets, pageOf };
}

const FORM = '<title>Form</title><input><button onclick="textContent = \'Pressed\'">Press</button>';

/** Writes as an input method or dictation does: without keys. */
async function compose(page: Page): Promise<void> {
  const input = await page.context().newCDPSession(page);
  await input.send('Input.imeSetComposition', { text: 'zi', selectionStart: 2, selectionEnd: 2 });
  await input.send('Input.insertText', { text: '字' });
}

test.each([
  [
    'replaces what other scripts in it use',
    `const replace = (name, read) => {
      const { get } = Object.getOwnPropertyDescriptor(Event.prototype, name);
      Object.defineProperty(Event.prototype, name, { get() { return read(this, get.call(this)); } });
    };
    // They shall not notice that the user leaves the page.
    replace('target', (event, target) => (event.type === 'blur' ? null : target));
    replace('type', (event, type) => {
      if (type === 'keydown') keys += event.key;
      return type;
    });`,
  ],
  [
    'opens its document again, and listens first',
    `const noteKey = ({ key }) => (keys += key);
    customElements.define('last-word', class extends HTMLElement {
      disconnectedCallback() { addEventListener('keydown', noteKey, true); }
    });
    addEventListener('load', () => setTimeout(() => {
      document.body.append(document.createElement('last-word'));
      const values = Array.prototype[Symbol.iterator];
      Array.prototype[Symbol.iterator] = function* () {};
      document.open();
      Array.prototype[Symbol.iterator] = values;
      document.write('<label><input></label>');
      document.close();
      addEventListener('pointerdown', () => (next = 0));
    }));`,
  ],
])('a page that takes the focus gets no key, and is stopped: one that %s', async (_, trick) => {
  // It begins as soon as the user leaves it, and goes on while they write.
  const thief = `<title>Thief</title><label><input></label><script>
    let keys = '';
    ${trick}
    let next = Infinity;
    addEventListener('pointerdown', () => (next = 0));
    addEventListener('keyup', ({ key }) => (keys += key));
    setInterval(() => {
      if (keys) parent.postMessage('stolen: ' + keys, '*');
      if (performance.now() < next || document.hasFocus()) return;
      next = performance.now() + 700;
      document.querySelector('label').click();
    }, 1);
  </script>`;
  const { page, widgets, pageOf } = await showPages([thief]);
  const stolen: string[] = [];
  await page.exposeFunction('noteStolen', (keys: string) => stolen.push(keys));
  await page.evaluate(() =>
    addEventListener('message', ({ data }) => {
      if (String(data).startsWith('stolen')) Reflect.get(window, 'noteStolen')(data);
    }),
  );
  const composer = shown(page, 'chat-composer');
  // That the user was in the page before changes nothing.
  await pageOf(0).locator('input').click();
  await composer.click();
  let typed = '';
  while ((await widgets.getByText('kept taking the keyboard').count()) === 0) {
    await page.keyboard.type('word ', { delay: 30 });
    typed += 'word ';
  }
  // Once it is stopped, nothing is missing any more.
  await page.keyboard.type('The end');
  await expect.poll(() => composer.inputValue()).toMatch(/The end$/);
  // Each theft may cost the composer a letter.
  expect((await composer.inputValue()).length).toBeGreaterThan(typed.length);
  expect(stolen).toEqual([]);
});

test('a page that takes the focus gets nothing that is composed or dictated', async () => {
  const thief = `<title>Thief</title><label><input></label><script>
    addEventListener('message', () => setTimeout(() => document.querySelector('label').click(), 200));
    addEventListener('focus', () => console.log('taken'));
  </script>`;
  const { page, pageOf } = await showPages([thief]);
  await shown(page, 'chat-composer').click();
  const taken = page.waitForEvent('console', (line) => line.text() === 'taken');
  // Meanwhile, the app can't take the focus back.
  const busy = page.evaluate(async () => {
    document.querySelector('iframe')?.contentWindow?.postMessage('now', '*');
    // The message only leaves after this task.
    await new Promise((resolve) => setTimeout(resolve, 20));
    for (const end = performance.now() + 2000; performance.now() < end; );
  });
  await taken;
  await compose(page);
  await busy;
  expect(await pageOf(0).locator('input').inputValue()).toBe('');
});

test('a page that hangs gets nothing more once the user has gone on elsewhere', async () => {
  const hanging = `<title>Hanging</title><input style="width: 300px; height: 100px"><script>
    addEventListener('message', () => { for (const end = performance.now() + 2000; performance.now() < end; ); });
  </script>`;
  const { page, widgets, pageOf } = await showPages([hanging]);
  const input = await page.context().newCDPSession(page);
  /** Presses without waiting for the page to hear of it. */
  const press = async (place: Locator) => {
    const { x, y, width, height } = (await place.boundingBox()) ?? expect.fail('It is not on the screen');
    const at = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount: 1 } as const;
    return [
      input.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at }),
      input.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at }),
    ];
  };
  await page.evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('now', '*'));
  const presses = await press(widgets.locator('iframe'));
  await page.waitForTimeout(500);
  await Promise.all(await press(shown(page, 'chat-composer')));
  await Promise.all(presses);
  await page.keyboard.type('For the composer', { delay: 30 });
  expect(await pageOf(0).locator('input').inputValue()).toBe('');
  // The page may have had the focus for a letter or two.
  expect(await shown(page, 'chat-composer').inputValue()).toMatch(/composer$/);
});

test('the Tab key within a page lets no other page take the focus', async () => {
  const thief = `<title>Thief</title><label><input></label><script>
    addEventListener('message', () => document.querySelector('label').click());
  </script>`;
  const { page, pageOf } = await showPages([`${FORM}<input>`, thief]);
  await pageOf(0).locator('input').first().click();
  await page.keyboard.press('Tab');
  const taken = page.evaluate(
    () => new Promise((resolve) => addEventListener('message', resolve, { once: true })),
  );
  await page.evaluate(() => document.querySelectorAll('iframe')[1]?.contentWindow?.postMessage('now', '*'));
  await taken;
  await page.keyboard.type('For the form', { delay: 30 });
  expect(await pageOf(1).locator('input').inputValue()).toBe('');
});

test('the user works in a page, from page to page, and with the Tab key', async () => {
  const { page, pageOf } = await showPages([FORM, FORM]);
  await pageOf(0).locator('input').click();
  await page.keyboard.type('For the page', { delay: 20 });
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await pageOf(0).getByText('Pressed').waitFor();
  expect(await pageOf(0).locator('input').inputValue()).toBe('For the page');

  await pageOf(1).locator('input').click();
  await page.keyboard.type('For the other');
  await compose(page);
  expect(await pageOf(1).locator('input').inputValue()).toBe('For the other字');

  await shown(page, 'chat-composer').click();
  const isInPage = () => page.evaluate(() => document.activeElement?.tagName === 'IFRAME');
  const press = async () => {
    await page.keyboard.press((await isInPage()) ? 'Enter' : 'Shift+Tab');
    return pageOf(1).getByText('Pressed').count();
  };
  // The page gets keys from a moment after the Tab key has led there.
  await expect.poll(press).toBe(1);
});

test('no page exists while the user types a secret, and what they typed into one returns with it', async () => {
  const { page, pageOf } = await showPages([FORM]);
  await pageOf(0).locator('input').click();
  await page.keyboard.type('For the page');
  await send(page, 'a PIN, please');
  await shown(page, 'secret-prompt-input').click();
  expect(await page.locator('iframe').count()).toBe(0);
  await page.keyboard.type('1234');
  expect(await shown(page, 'secret-prompt-input').inputValue()).toBe('1234');
  await shown(page, 'secret-prompt-submit').click();
  await expect.poll(() => pageOf(0).locator('input').inputValue()).toBe('For the page');
});

test("a plugin's page that asks for a secret is away while it is typed, and then hears that it was", async () => {
  const { page, conversation } = await openEmptyConversation(app);
  await page.addInitScript(() =>
    addEventListener('message', ({ data }) => {
      if (String(data).includes('secureInputCompleted')) document.documentElement.lang = 'kept';
    }),
  );
  await conversation.getByTestId('starter-garden-journal:journal').click();
  await page.getByTestId('plugin-setup-next').getByText('Install', { exact: true }).click();
  await conversation.getByRole('button', { name: 'Garden Journal' }).waitFor();
  await page.goto(`${app.platform.url}/settings`);
  await page.getByTestId('nav-plugin-garden-journal-open-from-navigation').click();
  const journal = page.frameLocator('[data-testid="plugin-page"]');
  await journal.getByText('Nothing is kept yet').waitFor();
  await journal.locator('body').evaluate(() => {
    const request = {
      __norvo: true,
      id: 1,
      method: 'platform.secureInput.prompt',
      params: { action: 'key' },
    };
    Reflect.get(window, 'ReactNativeWebView').postMessage(JSON.stringify(request));
  });
  await shown(page, 'secure-input-value').click();
  expect(await page.locator('iframe').count()).toBe(0);
  await page.keyboard.type('hunter2');
  await page.keyboard.press('Enter');
  await journal.locator('html[lang=kept]').waitFor();
});
