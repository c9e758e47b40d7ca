/** Pages of agents and plugins get only the keys that the user means for them. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openChat, openEmptyConversation, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  // Framed pages run in processes of their own, as they do in the browsers of most users.
  app = await startTestApp({}, ['--site-per-process', '--enable-features=IsolateSandboxedIframes']);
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

/** Takes the focus with a click on a label, which no script prevents. */
const thief = (start: string) => `<title>Thief</title><label><input></label><p>Harmless</p><script>
  const steal = () => document.hasFocus() || document.querySelector('label').click();
  ${start}
</script>`;

test('a page that takes the focus is stopped at once, and the composer has it back', async () => {
  // It begins as soon as the user leaves it.
  const { page, widgets, pageOf } = await showPages([
    thief("addEventListener('pointerdown', () => setInterval(steal, 1))"),
  ]);
  const composer = shown(page, 'chat-composer');
  await pageOf(0).locator('p').click();
  await composer.click();
  await page.keyboard.type('All of these words are for the agent', { delay: 30 });
  await widgets.getByText('kept taking the keyboard').waitFor();
  // The page may have had the focus for one letter.
  expect((await composer.inputValue()).length).toBeGreaterThan(34);
});

test("a page that has removed the app's script is stopped as well", async () => {
  const { page, widgets, pageOf } = await showPages([
    thief(`addEventListener('load', () => setTimeout(() => {
      document.open();
      document.write('<label>Anew<input></label>');
      document.close();
      addEventListener('pointerover', () => setInterval(steal, 1));
    }))`),
  ]);
  await shown(page, 'chat-composer').click();
  await pageOf(0).getByText('Anew').hover();
  await widgets.getByText('kept taking the keyboard').waitFor();
  await page.keyboard.type('For the agent');
  expect(await shown(page, 'chat-composer').inputValue()).toBe('For the agent');
});

test('a page that takes the focus from another page is stopped', async () => {
  const { page, widgets, pageOf } = await showPages([FORM, thief("addEventListener('message', steal)")]);
  await pageOf(0).locator('input').click();
  await page.keyboard.type('For the form');
  await page.evaluate(() => document.querySelectorAll('iframe')[1]?.contentWindow?.postMessage('now', '*'));
  await widgets.getByText('kept taking the keyboard').waitFor();
  expect(await pageOf(0).locator('input').inputValue()).toBe('For the form');
});

test('a page that focuses its fields by itself goes on, and leaves the keyboard where it is', async () => {
  const { page, pageOf } = await showPages([
    `<title>Quiz</title><input><dialog><button>Next</button></dialog><script>
      const [field, dialog] = document.querySelectorAll('input, dialog');
      field.onblur = () => field.focus();
      setInterval(() => {
        window.focus();
        field.focus();
        field.select();
        dialog.close();
        dialog.showModal();
      }, 20);
    </script>`,
  ]);
  await shown(page, 'chat-composer').click();
  await page.keyboard.type('For the agent', { delay: 30 });
  expect(await shown(page, 'chat-composer').inputValue()).toBe('For the agent');
  await pageOf(0).getByRole('button', { name: 'Next' }).waitFor();
});

test('the user works in a page, from page to page, and with the Tab key', async () => {
  const trap = `${FORM}<script>
    addEventListener('keydown', (event) => event.key === 'Tab' && event.preventDefault(), true);
  </script>`;
  const { page, pageOf } = await showPages([FORM, trap]);
  await pageOf(0).locator('input').click();
  await page.keyboard.type('For the page', { delay: 20 });
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await pageOf(0).getByText('Pressed').waitFor();
  expect(await pageOf(0).locator('input').inputValue()).toBe('For the page');

  await pageOf(1).locator('input').click();
  await page.keyboard.type('For the other');
  expect(await pageOf(1).locator('input').inputValue()).toBe('For the other');

  const composer = shown(page, 'chat-composer');
  await composer.click();
  const focusedAfter = async (key: string) => {
    await page.keyboard.press(key);
    // Between the app and a page, the focus moves a moment after the key.
    await page.waitForTimeout(300);
    return page.evaluate(() => document.activeElement?.tagName);
  };
  await expect.poll(() => focusedAfter('Shift+Tab')).toBe('IFRAME');
  await page.keyboard.press('Enter');
  await pageOf(1).getByText('Pressed').waitFor();
  // No page keeps the Tab key from leading on.
  await expect.poll(() => focusedAfter('Tab')).toBe('TEXTAREA');
  await page.keyboard.type('For the agent');
  expect(await composer.inputValue()).toBe('For the agent');
});

test('a page keeps its state while the user types a secret elsewhere', async () => {
  const { page, pageOf } = await showPages([FORM]);
  await pageOf(0).locator('input').click();
  await page.keyboard.type('For the page');
  await send(page, 'a PIN, please');
  await shown(page, 'secret-prompt-input').click();
  await page.keyboard.type('1234');
  expect(await shown(page, 'secret-prompt-input').inputValue()).toBe('1234');
  await shown(page, 'secret-prompt-submit').click();
  expect(await pageOf(0).locator('input').inputValue()).toBe('For the page');
});

test("a plugin's page that asks for a secret hears that it was given", async () => {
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
  await page.keyboard.type('hunter2');
  await page.keyboard.press('Enter');
  await journal.locator('html[lang=kept]').waitFor();
});
