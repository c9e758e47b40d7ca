/** Dictation, with a sound file as the microphone. The platform answers with the length and volume of the sound. */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { encodeWavFromPcmChunks } from '@/realtime/pcmChunks';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation, openHome } from './support/chatList';

const SAMPLE_RATE = 48_000;
const SECONDS = 4;

let folder: string;
let app: TestApp;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'norvo-voice-'));
  const file = join(folder, 'voice.wav');
  await writeFile(file, encodeWavFromPcmChunks([voice()], SAMPLE_RATE * SECONDS, SAMPLE_RATE));
  app = await startTestApp({}, [
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
    `--use-file-for-fake-audio-capture=${file}`,
  ]);
});
afterAll(async () => {
  await app?.close();
  await rm(folder, { recursive: true, force: true });
});

/**
 * A deep tone with overtones whose volume rises and falls four times a second, because browsers filter out a steady
 * tone as noise.
 */
function voice(): Int16Array {
  return Int16Array.from({ length: SAMPLE_RATE * SECONDS }, (_, at) => {
    const time = at / SAMPLE_RATE;
    const tone = [1, 2, 3, 4, 5].reduce((sum, n) => sum + Math.sin(2 * Math.PI * 140 * n * time) / n, 0);
    return 9000 * tone * Math.sin(Math.PI * 4 * time) ** 2;
  });
}

/** The number of seconds that the platform has received, over all streams and uploads of a take. */
const secondsReceived = (text: string) =>
  [...text.matchAll(/([\d.]+) s in all/g)].reduce((sum, [, seconds]) => sum + Number(seconds), 0);

const now = (page: Page) => page.evaluate(() => performance.now());

test.each([
  ['whole', null],
  ['broken in the middle', { afterMs: 1500, times: 1 }],
])('all that is said lands in the composer, by a stream that is %s', async (_, speechBreak) => {
  await app.platform.faults.cause({ speechBreak });
  const { page, conversation, field } = await openEmptyConversation(app);
  await field.fill('Heard: ');
  await conversation.getByRole('button', { name: 'Dictate' }).click();
  const lock = conversation.getByRole('button', { name: 'Recording. Press to finish.' });
  await lock.waitFor();
  const startedAt = await now(page);
  // The text shows while the user speaks.
  await expect
    .poll(() => field.inputValue(), { timeout: 15_000 })
    .toMatch(speechBreak ? /1 s.*1 s.* 2 s/ : /1 s.* 2 s/);
  const saidSeconds = ((await now(page)) - startedAt) / 1000;
  await lock.click();
  await conversation.getByTestId('dictation-lock').waitFor({ state: 'detached' });

  const text = await field.inputValue();
  expect(text).toMatch(/^Heard: This server hears sound/);
  expect(text).not.toContain('silent');
  expect(secondsReceived(text)).toBeGreaterThan(saidSeconds - 0.4);
  expect(secondsReceived(text)).toBeLessThan(saidSeconds + 1.5);
});

test('a quick ask listens as soon as it opens, until the user stops it', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/quick-ask`);
  const question = page.getByTestId('quick-ask-text');
  await expect.poll(() => question.inputValue(), { timeout: 15_000 }).toMatch(/ 2 s/);
  await page.getByTestId('quick-ask-mic').click();
  await expect.poll(() => question.inputValue()).toMatch(/ s in all/);
});
