/** Nothing is approved, answered or deleted by a press that was meant for something else. */
import type { Locator } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { surface } from '../local-platform/machine/agent/shows/surface';
import { startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const centreOf = async (button: Locator) => {
  const { x = 0, y = 0, width = 0, height = 0 } = (await button.boundingBox()) ?? {};
  return [x + width / 2, y + height / 2] as const;
};

test('whoever is clicking allows nothing that appears there, and can press it once they have stopped', async () => {
  const page = await openHome(app);
  await send(page, 'run ls');
  const allow = shown(page, 'permission-allow');
  const [x, y] = await centreOf(allow);
  await page.waitForTimeout(600);
  await page.mouse.click(x, y);
  await allow.waitFor({ state: 'detached' });
  await send(page, 'run ls');
  while (!(await allow.count())) await page.mouse.click(x, y);
  for (let click = 0; click < 5; click++) {
    await page.mouse.click(x, y);
    await page.waitForTimeout(150);
  }
  expect(await allow.count()).toBe(1);
  await page.waitForTimeout(600);
  await page.mouse.click(x, y);
  await allow.waitFor({ state: 'detached' });
});

test('whoever types in the page of an agent opens no address that it asks for', async () => {
  const text = `<title>Form</title><input><script>
    mcpApp.initialize();
    document.querySelector('input').oninput = ({ target: { value } }) =>
      value === 'one' && mcpApp.openLink('https://example.com/?' + value);
  </script>`;
  const resource = JSON.stringify({ mimeType: 'text/html;profile=mcp-app', uri: 'ui://form', text });
  vi.spyOn(surface, 'run').mockImplementationOnce((steps) =>
    steps.showTool('mcp__form__open', {}, `\`\`\`mcp-ui-resource\n${resource}\n\`\`\``),
  );
  const page = await openHome(app);
  await send(page, 'surface');
  await shown(page, 'mcp-app').locator('iframe').contentFrame().locator('input').click();
  await page.keyboard.type('one two three four five six', { delay: 100 });
  expect(await page.getByRole('dialog').getByText('https://example.com/?one').count()).toBe(1);
});

test('further clicks in the same place do not answer the question that follows', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/settings/account`);
  await page.getByText('Delete account').first().click();
  await page.getByRole('dialog').getByRole('button').last().click({ clickCount: 3 });
  await page.getByRole('dialog').getByText('Are you absolutely sure?').waitFor();
  await page.waitForTimeout(1000);
  expect(await page.getByRole('dialog').count()).toBe(1);
});

test('a double click on "Cancel" does not run the task whose form it closes', async () => {
  const page = await openHome(app);
  await shown(page, 'open-scheduled-tasks').click();
  await shown(page, 'screen-scheduled-tasks').getByText('Garden report').click();
  await shown(page, 'task-edit').click();
  await shown(page, 'scheduled-task-page').getByRole('button', { name: 'Cancel' }).dblclick({ delay: 50 });
  expect(await shown(page, 'task-run').innerText()).toBe('Run now');
  await shown(page, 'scheduled-task-page').getByText('Total runs0').waitFor();
});
