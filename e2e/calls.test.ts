import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { answerDialog, answerRequest, shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('an agent calls: every window rings, and the one that answers has the call', async () => {
  const [desktop, phone] = [await app.open(DESKTOP), await app.open(PHONE)];
  for (const page of [desktop, phone]) await signIn(page, app.platform.account);
  await phone.goto(`${app.platform.url}/dev/controls`);
  await phone.getByTestId('practice-rooms').click();

  await send(desktop, 'call me');
  await desktop.getByRole('dialog', { name: 'Wobba is calling' }).waitFor();
  await desktop.keyboard.press('Escape');
  await phone.getByText('The runner beans have arrived').waitFor();
  await answerRequest(phone.getByTestId('incoming-call-answer'));
  await desktop.getByTestId('incoming-call-screen').waitFor({ state: 'detached' });

  const status = phone.getByTestId('live-call-status');
  await expect.poll(() => status.textContent()).toMatch(/^0:0\d$/);
  await phone.getByTestId('live-mic-toggle').click();
  await phone.getByTestId('live-call-screen').getByText('Muted').waitFor();

  await phone.getByTestId('live-call-minimize').click();
  await phone.getByTestId('live-call-screen').waitFor({ state: 'detached' });
  await phone.getByTestId('practice-voice-contact').fill('0.2');
  await expect.poll(() => phone.getByTestId('practice-state').textContent()).toMatch(/: speaking$/);
  await phone.getByText('Lose the connection').first().click();
  await phone.getByTestId('live-call-bubble').click();
  await expect.poll(() => phone.getByTestId('live-phase').textContent()).toBe('Connecting…');
  await phone.getByTestId('live-hang-up').click();
  await expect.poll(() => phone.getByTestId('practice-state').textContent()).toBe('No call');
});

test('a request that is announced during a call leads to its conversation, and the call goes on', async () => {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/dev/controls`);
  await page.getByTestId('practice-rooms').click();
  await app.platform.machine.call({
    scope: 'welcome',
    method: 'queue-message',
    params: { id: 'ring', text: 'call me' },
  });
  await answerRequest(page.getByTestId('incoming-call-answer'));
  await page.getByTestId('live-call-screen').waitFor();
  const params = { id: 'during-call', text: 'run git tag' };
  await app.platform.machine.call({ scope: 'clover-main', method: 'queue-message', params });
  await page.getByRole('button', { name: 'Choose', exact: true }).click();
  await page.getByTestId('live-call-screen').waitFor({ state: 'detached' });
  await shown(page, 'permission-allow').waitFor();
  await page.getByTestId('live-call-bubble').click();
  await page.getByTestId('live-hang-up').click();
});

test('without a LiveKit server a call says what is missing, and with calls switched off where to switch them on', async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  const call = page.getByRole('button', { name: 'Voice call' });
  // The second click must not start another call.
  await call.dblclick();
  await page.getByText('This local platform has no LiveKit server').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();

  await page.getByRole('button', { name: 'Settings' }).first().click();
  await page.getByText('Live assistant').click();
  await page.getByTestId('voice-model-picker').click();
  await page.getByText('Qwen3.5 Omni Plus').click();
  // On a phone that lies on its side, the voices are higher than the window.
  await page.setViewportSize({ width: 667, height: 375 });
  await page.getByTestId('voice-timbre-picker').click();
  await page.getByRole('dialog').hover();
  await page.mouse.wheel(0, 1000);
  const voice = page.getByText('Cantonese');
  await expect.poll(async () => (await voice.boundingBox())?.y).toBeLessThan(375);
  await voice.click();
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByTestId('voice-timbre-picker').getByText('Cantonese').waitFor();

  await page.getByTestId('voice-call-toggle').click();
  await page.getByTestId('section-voice-model').waitFor({ state: 'detached' });
  await page.goto(app.platform.url);
  await call.click();
  await answerDialog(page, 'Settings');
  await page.getByTestId('voice-call-toggle').click();
  await page.getByTestId('section-voice-model').waitFor();
});
