/** The details of a plugin: it is installed with its dependencies, connected, given its keys, used and removed. */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

async function openAbilities(): Promise<Page> {
  const page = await openHome(app);
  await page.getByTestId('open-skills').click();
  return page;
}

/** The list stays in the page beneath the details, and has controls of its own. */
async function openDetails(page: Page, id: string): Promise<Locator> {
  await page.getByTestId(`plugin-row-${id}`).getByRole('button').first().click();
  const details = page.getByTestId(`plugin-detail-${id}`);
  await details.waitFor();
  return details;
}

async function closeDetails(page: Page, id: string): Promise<void> {
  await page.getByTestId(`plugin-detail-back-${id}`).click();
  await page.getByTestId(`plugin-row-${id}`).waitFor();
}

const call = (method: string, params: Record<string, unknown> = {}) => {
  const { machine } = app.platform;
  return machine.call({ scope: machine.id, method, params });
};

test('a plugin is installed with what it needs, connected, removed, and made ready again by a suggestion', async () => {
  const page = await openAbilities();
  const id = 'garden-calendar';
  const details = await openDetails(page, id);
  const needed = details.getByTestId('plugin-dependency-garden-journal');
  await needed.getByText('Needed').waitFor();
  await details.getByTestId(`plugin-install-${id}`).click();
  await details.getByTestId(`plugin-setup-${id}`).click();
  await details.getByTestId(`plugin-enable-${id}`).waitFor();
  await needed.getByText('Installed').waitFor();
  await details.getByText('sowing-days').waitFor();

  await details.getByTestId(`plugin-auth-start-${id}`).click();
  await details.getByTestId(`plugin-auth-start-${id}`).getByText('Sign in again').waitFor();

  await details.getByTestId(`plugin-uninstall-${id}`).click();
  await page.getByRole('dialog').getByText('Uninstall', { exact: true }).click();
  await page.getByTestId(`plugin-row-${id}`).getByText('Install').waitFor();

  await openDetails(page, id);
  await details.getByTestId('plugin-rec-season').click();
  await expect
    .poll(() => page.getByTestId('chat-composer').filter({ visible: true }).inputValue())
    .toBe('Make a plan for the season.');
  const { plugins } = (await call('list-host-plugins')) as { plugins: { id: string; enabled: boolean }[] };
  expect(plugins).toContainEqual(expect.objectContaining({ id, enabled: true, installedVersion: '1.2.0' }));
});

test('keys for a plugin, for its way to search and for a plan of models reach the machine sealed', async () => {
  const page = await openAbilities();
  const guard = await openDetails(page, 'frost-guard');
  await page.getByText('/usr/share/frost-guard/terms.html').waitFor();
  await guard.getByTestId('plugin-update-frost-guard').click();
  await guard.getByTestId('plugin-setup-frost-guard').click();
  await page.getByTestId('plugin-secure-input-open-frost-guard').click();
  const prompt = page.getByRole('dialog');
  await prompt.getByPlaceholder('Key of the forecast service').fill('cold');
  await page.keyboard.press('Enter');
  await page.getByText('Credentials saved').waitFor();
  await closeDetails(page, 'frost-guard');

  await openDetails(page, 'web-search');
  await page.getByTestId('search-key-thicket').fill('thorn');
  await page.getByTestId('search-key-save-thicket').click();
  await page.getByTestId('search-provider-thicket').getByText('In use').waitFor();
  await page.getByTestId('search-test').click();
  await page.getByText('Search connectivity test passed').waitFor();
  await page.getByTestId('search-disable').click();
  await page.getByText('In use: disabled').waitFor();
  expect(await page.getByTestId('search-test').isDisabled()).toBe(true);
  await closeDetails(page, 'web-search');

  const plan = await openDetails(page, 'greenhouse-plan');
  await plan.getByTestId('plugin-install-greenhouse-plan').click();
  await page.getByTestId('plugin-plan-region-south').click();
  await page.getByTestId('plugin-plan-key').fill('wrong');
  await page.getByTestId('plugin-plan-apply').click();
  await page.getByText('This is no key of the plan.').waitFor();
  await page.getByTestId('plugin-plan-key').fill(' gh-1234 ');
  await page.getByTestId('plugin-plan-apply').click();
  await page.getByText('Added 3 models.').waitFor();
  expect(JSON.stringify(await call('list-profiles'))).toContain('https://south.greenhouse-plan.example/v1');
});

test('a subscription is signed out of, connected again, and compacts with the chosen model', async () => {
  const page = await openAbilities();
  await openDetails(page, 'claude');
  const section = page.getByTestId('plugin-subscription-claude');
  await page.getByTestId('plugin-subscription-disconnect-claude').click();
  await section.getByText('Not signed in').waitFor();
  expect(await page.getByTestId('plugin-compression').count()).toBe(0);
  await page.getByTestId('plugin-subscription-connect-claude').click();
  await section.getByText('Connected, the vendor answers').waitFor();

  await page.getByTestId('plugin-compression').click();
  await page.getByTestId('plugin-compression-model-stand-in-swift').click();
  await page.getByTestId('plugin-compression').getByText('stand-in-swift').waitFor();
  await page.getByTestId('plugin-image-backend-link').click();
  await page.waitForURL('**/settings/profiles**');
});

test('the details belong to the computer from whose list they were opened, also when it has just gone offline', async () => {
  await app.platform.switchLaptop(true);
  const page = await openAbilities();
  await (await openDetails(page, 'mail-accounts')).getByTestId('plugin-enable-mail-accounts').click();
  await closeDetails(page, 'mail-accounts');
  await app.platform.faults.cause({ machineOffline: true });
  await page.getByTestId('machine-selector').getByText('offline').waitFor();
  const details = await openDetails(page, 'mail-accounts');
  // On the laptop, this plugin is turned on.
  await details.getByTestId('plugin-setup-mail-accounts').waitFor();
  await app.platform.faults.cause({ machineOffline: false });
  await app.platform.switchLaptop(false);
});
