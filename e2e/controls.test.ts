import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('a plain pressable of every role shows a focus ring and is pressed once by its key', async () => {
  const page = await app.open(DESKTOP, '/dev/controls');
  await page.getByTestId('pressable-tint').focus();
  const keys = { button: 'Space', link: 'Enter', tab: 'Space', radio: 'Space', checkbox: 'Space' };
  for (const [index, [role, key]] of Object.entries(keys).entries()) {
    // The focus skips the disabled pressable and the plain content before the first one.
    await page.keyboard.press('Tab');
    const outline = await page
      .getByTestId(`pressable-${role}`)
      .evaluate((element) => getComputedStyle(element).outline);
    expect(outline).toContain('solid 2px');
    await page.keyboard.press(key);
    await expect
      .poll(() => page.getByText(/^roles; pressed/).textContent())
      .toBe(`roles; pressed ${index + 1} times`);
  }
});

test('a list of 20,000 mounts few rows, reaches its end, and renders a row again when state outside it changes', async () => {
  const page = await app.open(DESKTOP, '/dev/controls');
  const list = page.getByTestId('virtual-list');
  const search = list.getByPlaceholder('Search 20,000 rows');
  await list.getByText('File 2', { exact: true }).click();
  await list.getByText('Chosen').waitFor();

  const last = list.getByText('File 20000', { exact: true });
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2_000_000);
      return last.isVisible();
    })
    .toBe(true);
  expect(await list.getByRole('button').count()).toBeLessThan(50);

  const cappedHeight = async () => (await page.getByTestId('virtual-list-capped').boundingBox())?.height;
  expect(await cappedHeight()).toBe(260);
  await search.fill('File 20000');
  await expect.poll(cappedHeight).toBeLessThan(100);
  await last.click();
  await list.getByText('Chosen').waitFor();
});

test('a list that had no room for a moment fills its parent again', async () => {
  const page = await app.open(DESKTOP, '/dev/controls');
  const list = page.getByTestId('virtual-list');
  const row = list.getByRole('button').filter({ hasText: 'File 2' }).first();
  const rowWidth = async () => (await row.boundingBox())?.width ?? 0;
  const before = await rowWidth();
  const setWidth = (width: string) =>
    list.evaluate((element, wanted) => {
      element.style.width = wanted;
    }, width);
  await setWidth('4px');
  await expect.poll(rowWidth).toBeLessThan(100);
  await setWidth('');
  await expect.poll(rowWidth).toBe(before);
});

// Unit tests run without the React compiler, whose memoising can carry a state over to the next key.
test('a page shows a refusal, removes what was deleted, and resets its state with another key', async () => {
  const page = await app.open(DESKTOP, '/dev/controls');
  const sample = page.getByTestId('load-sample');
  const deletes = sample.getByRole('button', { name: 'Delete' });
  await deletes.nth(2).click();
  const alert = page.getByRole('dialog', { name: 'Delete failed' }).or(page.getByRole('alertdialog'));
  await alert.getByText('This task is protected.').waitFor();
  await alert.getByRole('button', { name: 'OK' }).click();
  await deletes.first().click();
  await sample.getByText('Morning summary').waitFor({ state: 'detached' });
  expect(await deletes.count()).toBe(2);

  await page.getByText('Empty', { exact: true }).click();
  expect(await deletes.count()).toBe(0);
  await sample.getByText('No tasks').waitFor();
  // Only a second change of the key uses what the first one has memoised.
  await page.getByText('Offline', { exact: true }).click();
  expect(await sample.getByText('No tasks').count()).toBe(0);
  await sample.getByTestId('load-error').waitFor();
});
