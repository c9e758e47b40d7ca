/**
 * The API keys that the user types for models. The machine needs some of them unsealed, to list a provider's models and
 * for a custom image endpoint. They must not appear anywhere else.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { recordTraffic } from './support/recordTraffic';

const PROFILE_KEY = 'sk-good-thistle-4711';
const IMAGE_KEY = 'sk-good-teasel-0815';
/** An encoded key is just as readable. */
const formsOf = (key: string) => [key, btoa(key).replace(/=+$/, '')];

const platformLog: string[] = [];
let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ log: (line) => platformLog.push(line) });
});
afterAll(() => app?.close());

test('a key that is typed by hand is hidden from its second letter on, and the cursor stays in place', async () => {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/settings/profiles`);
  for (const testId of [
    'model-tab-usage',
    'model-usage-select-video',
    'model-own-endpoint-video',
    'video-backend-add',
  ]) {
    await page.getByTestId(testId).filter({ visible: true }).click();
  }
  const field = page.getByTestId('video-backend-credential').filter({ visible: true });
  const state = () =>
    field.evaluate((input) => {
      const { value, type, selectionStart } = input as HTMLInputElement;
      return [value, type, selectionStart];
    });
  const cases: [text: string, keys: string[], ...state: unknown[]][] = [
    ['sk-live-98765', [], 'sk-live-98765', 'password', 13],
    ['secret://vault/a', [], 'secret://vault/a', 'text', 16],
    // Without one of its letters, it is no reference any more.
    ['secret://vault/a', ['Home', 'ArrowRight', 'ArrowRight', 'Delete'], 'seret://vault/a', 'password', 2],
  ];
  for (const [text, keys, ...expected] of cases) {
    await field.fill('');
    await page.keyboard.type(text);
    for (const key of keys) await page.keyboard.press(key);
    expect(await state()).toEqual(expected);
  }
});

test('a typed key is never logged or stored, and is only sent unsealed when the machine needs it', async () => {
  const page = await openHome(app, DESKTOP);
  const { wire, logged } = recordTraffic(page);
  await page.goto(`${app.platform.url}/settings/profiles`);
  const press = (testId: string) => page.getByTestId(testId).filter({ visible: true }).click();
  const type = (testId: string, text: string) =>
    page.getByTestId(testId).filter({ visible: true }).fill(text);

  await press('model-source-add');
  await press('model-source-add-key');
  await press('profile-brand-trigger');
  await press('profile-brand-option-custom');
  await type('profile-api-key', PROFILE_KEY);
  await type('profile-custom-base-url', 'https://gateway.example/own/v1');
  await press('profile-fetch-models');
  await press('profile-discovered-model-oak-small');
  await press('profile-add-selected-models');
  await page.getByRole('button', { name: 'OK', exact: true }).click();

  await press('model-tab-usage');
  await press('model-usage-select-image');
  await press('model-own-endpoint-image');
  await type('image-backend-model', 'crayon');
  await type('image-backend-base-url', 'https://images.example/v1');
  await type('image-backend-api-key', IMAGE_KEY);
  await press('image-backend-save');
  await page.getByTestId('image-backend-save').waitFor({ state: 'detached' });

  const messagesWith = (key: string) =>
    wire.filter((message) => formsOf(key).some((form) => message.includes(form)));
  const operationsWith = (key: string) =>
    messagesWith(key).map((message) => /discover-models|save-image-backend/.exec(message)?.[0] ?? message);
  expect(new Set(operationsWith(PROFILE_KEY))).toEqual(new Set(['discover-models']));
  expect(operationsWith(IMAGE_KEY)).toEqual(['save-image-backend']);
  expect(wire.join()).toContain('save-profiles-batch');

  const stored = await page.evaluate(async () => {
    const found: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie];
    const settled = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name));
      for (const table of database.objectStoreNames) {
        found.push(await settled(database.transaction(table).objectStore(table).getAll()));
      }
      database.close();
    }
    for (const name of await caches.keys()) {
      const cache = await caches.open(name);
      for (const request of await cache.keys())
        found.push(request.url, await (await cache.match(request))?.text());
    }
    return JSON.stringify(found);
  });
  expect(stored.includes('plugin-catalog')).toBe(true);
  const kept = [stored, ...logged, ...platformLog, JSON.stringify(app.platform.clientEvents)].join('\n');
  for (const form of [PROFILE_KEY, IMAGE_KEY].flatMap(formsOf)) expect(kept).not.toContain(form);
});
