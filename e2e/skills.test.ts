/** The skills of a machine: switched, restored, updated and installed from the marketplace. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const inDialog = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name });

async function openSkills(page: Page): Promise<void> {
  await shown(page, 'open-skills').click();
  await shown(page, 'ability-tab-skills').click();
  await shown(page, 'skill-haiku').waitFor();
}

test("a skill is switched, updated over the user's changes, and a built-in one replaced and restored", async () => {
  const page = await openHome(app, DESKTOP);
  await send(page, 'disturb my skills');
  await page.getByText('I have been at your skills').waitFor();
  await openSkills(page);
  await shown(page, 'skill-load-issues').getByText('half-written').waitFor();

  const haiku = shown(page, 'skill-haiku');
  await haiku.getByRole('switch').click();
  await page.reload();
  await shown(page, 'ability-tab-skills').click();
  await haiku.waitFor();
  expect(await haiku.getByRole('switch').isChecked()).toBe(false);

  await haiku.getByText('Edited').waitFor();
  await shown(page, 'hub-install-haiku').click();
  await inDialog(page, 'Cancel').click();
  await shown(page, 'hub-install-haiku').click();
  await page.getByText('Haiku was modified locally.').waitFor();
  await inDialog(page, 'Back up and replace').click();
  await shown(page, 'hub-skill-haiku').getByText('Installed').waitFor();
  await haiku.getByText('Edited').waitFor({ state: 'detached' });

  await shown(page, 'skill-hub-search').fill('strict');
  await page.getByText('Search Results (1)').waitFor();
  await shown(page, 'hub-install-review').click();
  await shown(page, 'skill-review').getByText('Code review, strict').waitFor();
  await page.getByRole('button', { name: 'Code review, strict' }).click();
  await page.getByText('every test that would have found it').waitFor();
  await shown(page, 'skill-delete').click();
  await inDialog(page, 'Restore built-in skill').last().click();
  await shown(page, 'skill-review').getByText('Code review, strict').waitFor({ state: 'detached' });
  await shown(page, 'skill-review').getByText('Code review').waitFor();
  await shown(page, 'hub-install-review').getByText('Install', { exact: true }).waitFor();
});

test('older browsing skills are turned off together, and the skill of a plugin switches its plugin', async () => {
  const page = await openHome(app, DESKTOP);
  await openSkills(page);
  await shown(page, 'hub-install-agent-browser').click();
  await shown(page, 'legacy-browser-disable').click();
  await inDialog(page, 'Turn off').click();
  await shown(page, 'legacy-browser-skills').waitFor({ state: 'detached' });
  expect(await shown(page, 'skill-agent-browser').getByRole('switch').isChecked()).toBe(false);

  await shown(page, 'skill-enable-lend-and-borrow').click();
  await shown(page, 'ability-tab-plugins').click();
  const neighbours = shown(page, 'plugin-row-neighbours').getByRole('switch');
  await expect.poll(() => neighbours.isChecked()).toBe(false);
});

test("skills from an organisation can't be changed", async () => {
  const page = await openHome(app, DESKTOP);
  await page.addInitScript("process = { env: { NORVO_BUILD_VARIANT: 'tulv' } }");
  await page.reload();
  await openSkills(page);
  await shown(page, 'enterprise-skills').getByText('Not synced yet').waitFor();
  await shown(page, 'enterprise-sync').click();
  await shown(page, 'skill-house-rules').getByText('v4.2.0').waitFor();
  await shown(page, 'enterprise-skills').getByText('Up to date').waitFor();
  await page.getByRole('button', { name: 'House rules', exact: true }).click();
  await page.getByText('The administrator of your organization').waitFor();
  expect(await shown(page, 'skill-delete').or(shown(page, 'skill-toggle')).count()).toBe(0);
});
