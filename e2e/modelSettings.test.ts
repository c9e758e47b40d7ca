/** The models of a computer: their sources, the tasks that use them, and the advanced settings. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog } from './support/page';
import { recordTraffic } from './support/recordTraffic';

/**
 * The same text goes into the different key fields, so one search at the end of the test on sealed
 * keys covers decisions and videos.
 */
const KEY = 'sk-typed-in-the-open';

let app: TestApp;
let page: Page;
beforeAll(async () => {
  // The laptop is the second computer, which the test on switching between computers needs.
  app = await startTestApp({ withLaptop: true });
});
beforeEach(async () => {
  page = await openHome(app, DESKTOP);
  await page.getByTestId('open-settings').click();
  // press is defined further down. That works because the hook runs after the whole module has
  // been evaluated.
  await press('settings-nav-profiles');
  await page.getByTestId('model-tab-sources').waitFor();
});
afterAll(() => app?.close());

/**
 * Takes the visible one of several elements with the same id. Playwright refuses to click or fill
 * when a locator matches more than one.
 */
const shown = (testId: string) => page.getByTestId(testId).filter({ visible: true });
const press = (testId: string) => shown(testId).click();
const type = (testId: string, text: string) => shown(testId).fill(text);

test('a task gets the model that the user picks, and goes back to the automatic one', async () => {
  // A locator searches again at each use, so this one still serves after the visit to the other
  // tab.
  const gateway = shown('model-source-key:group:Greenhouse gateway');
  await gateway.getByText('In use: Light').waitFor();
  expect(await gateway.getByRole('button', { name: 'Edit' }).count()).toBe(1);
  await press('model-source-toggle-key:group:Greenhouse gateway');
  await press('model-compress-gateway-fern');
  await gateway.getByTestId('model-compress-gateway-moss').waitFor();

  await press('model-tab-usage');
  const light = shown('model-usage-light');
  await light.getByText('Fern', { exact: true }).waitFor();
  await press('model-usage-select-light');
  await press('model-pick-light-source-key:group:Greenhouse gateway');
  // Any choice by hand marks the task as chosen by the user, and the restore button below takes
  // that mark away again.
  await press('model-pick-light-profile:gateway-ivy');
  await light.getByText('Chosen by you').waitFor();
  await press('model-usage-restore-light');
  await light.getByText('Automatic', { exact: true }).waitFor();

  await light.getByRole('link', { name: 'Greenhouse gateway' }).click();
  await expect
    .poll(async () => {
      // The link has to bring the group into view. With y 300 and height 450 its lower edge is at
      // 750, which passes, while a group further down would not. Polled, since the position can
      // change while the page scrolls.
      const { y = 0, height = 0 } = (await gateway.boundingBox()) ?? {};
      return y + height;
    })
    .toBeLessThan(800);
});

test('a subscription is disconnected once the machine agrees', async () => {
  const disconnect = async () => {
    await press('model-source-manage-claude');
    await page.getByRole('button', { name: 'Disconnect' }).click();
  };
  // Meant for the first attempt alone. The second one reaches the machine and succeeds.
  await app.platform.faults.cause({ answer: { to: 'disconnect-subscription', error: 'In use right now' } });
  await disconnect();
  await page.getByText('In use right now').waitFor();
  // The message has to be closed before the same steps can be taken again.
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await disconnect();
  await shown('model-source-sub-claude').waitFor({ state: 'detached' });
});

test('an image endpoint of the user is added, offered and refused', async () => {
  // Starts from the usage tab, so the callers go there first.
  const openDialog = async () => {
    await press('model-usage-select-image');
    await press('model-own-endpoint-image');
  };
  await press('model-tab-usage');
  await openDialog();
  await type('image-backend-model', 'crayon');
  await type('image-backend-base-url', 'nowhere');
  await type('image-backend-api-key', KEY);
  await press('image-backend-save');
  // Closes the message about the address. The form is still open behind it and is left with
  // Cancel.
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();

  await openDialog();
  // What was typed survives the cancelled form, so the address is the one field that is filled
  // again.
  expect(await shown('image-backend-model').inputValue()).toBe('crayon');
  await type('image-backend-base-url', 'https://images.example/v1');
  await press('image-backend-save');
  await shown('image-backend-save').waitFor({ state: 'detached' });
  await press('model-usage-select-image');
  // A saved endpoint is offered among the models under its model name, but it isn't chosen by
  // itself.
  await page.getByRole('radio', { name: 'crayon' }).click();
  await shown('model-usage-image').getByText('Chosen by you').waitFor();

  // An answer without an error but also without content. The app takes it as a sign that the
  // computer doesn't know the setting, and must not report success.
  await app.platform.faults.cause({ answer: { to: 'set-default-image-backend', body: {} } });
  await press('model-usage-restore-image');
  await page.getByText('This computer does not support this setting yet.').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The restore didn't happen, so the choice made before still has to be shown.
  await shown('model-usage-image').getByText('Chosen by you').waitFor();
});

test('the list of one computer never appears under the name of another', async () => {
  // The list may still be reloading after the last change, so a single failure could be spent on that.
  await app.platform.faults.cause({ answer: { to: 'list-profiles', times: 1000, error: 'Asleep' } });
  await press('model-machine');
  await page.getByRole('radio', { name: 'travel-laptop' }).click();
  await shown('load-error').waitFor();
  // After the failed load, the sources of the first computer must be gone too and not stay under
  // the laptop's name. The check comes after the error has appeared, since count() doesn't wait.
  expect(await page.getByTestId(/^model-source-/).count()).toBe(0);
  // The planted failure would last for many more calls, so Reload could not succeed without this.
  await app.platform.faults.clear();
  await shown('load-error').getByRole('button', { name: 'Reload' }).click();
  await shown('model-source-key:group:Greenhouse gateway').waitFor();
});

test('typed keys reach the machine sealed, for decisions as for videos', async () => {
  // Recording starts before the reload, so that what the fresh page sends is included from its
  // beginning.
  const { wire, logged } = recordTraffic(page);
  await page.reload();

  await press('model-tab-usage');
  await press('model-advanced');
  await press('decision-key-edit-own-key');
  await type('decision-key-ref-own-key', 'secret://vault/unknown');
  await press('decision-key-save-own-key');
  await page.getByText('The vault has no entry secret://vault/unknown.').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // Pressed twice, to close the row that the refused save left open and to open it anew, without
  // the reference typed before.
  await press('decision-key-edit-own-key');
  await press('decision-key-edit-own-key');
  // Pastes the key into a field that suggests a reference.
  await press('decision-key-ref-own-key');
  // The whole suggestion must be selected when the field is entered. Otherwise the pasted key
  // would be joined to it instead of replacing it.
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toBe('secret://vault/judge');
  // Enters the text in one piece without key presses, as pasting does.
  await page.keyboard.insertText(KEY);
  await press('decision-key-save-own-key');
  // The button for clearing appears once a key is stored, so this waits for the save to be done.
  await page.getByTestId('decision-key-clear-own-key').waitFor();
  await press('decision-backend-own-key');
  await page.locator('[data-testid=decision-backend-own-key][aria-pressed=true]').waitFor();

  await press('model-usage-select-video');
  await press('model-own-endpoint-video');
  await press('video-backend-add');
  await type('video-backend-model', 'Own videos');
  await type('video-backend-url', 'https://video.example');
  await type('video-backend-credential', KEY);
  const credential = page.getByTestId('video-backend-credential');
  expect(await credential.getAttribute('type')).toBe('password');
  await press('video-backend-save');
  const remove = page.getByRole('button', { name: 'Delete Own videos' });
  await remove.waitFor();
  // After saving, the key must not remain readable in the page.
  expect(await credential.inputValue()).toBe('');
  await remove.click();
  await answerDialog(page, 'Delete');
  await remove.waitFor({ state: 'detached' });

  // Both storages turn into JSON with their entries, so a key kept under whatever name would be
  // found.
  const stored = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]));
  // Shows that the recording did catch the call that carries a key. Without this, the next check
  // would also pass on an empty record.
  expect(wire.join()).toContain('set-decision-key');
  expect([stored, ...wire, ...logged].join()).not.toContain(KEY);
});

test('the catalogue of managed models is replaced and restored', async () => {
  await press('model-tab-usage');
  await press('model-advanced');
  await press('profiles-more');
  await press('profiles-more-catalog');
  const json = page.getByTestId('catalog-json');
  // The text arrives after the field does, so its value is polled here and again after the reset.
  await expect.poll(() => json.inputValue()).toContain('stand-in-team');
  // Valid JSON, but an object and not a list, so the refusal comes from the check of the shape and
  // not from the parser.
  await json.fill('{}');
  await press('catalog-save');
  await page.getByText('The model catalog must be a JSON array').waitFor();
  // The smallest catalogue that is accepted: a list may be empty.
  await json.fill('[]');
  await press('catalog-save');
  await expect.poll(() => json.inputValue()).toBe('[]');
  await press('catalog-reset');
  await expect.poll(() => json.inputValue()).toContain('stand-in-team');
});
