/** The basics of every screen: texts, avatars, QR codes, and the largest possible theme. */
import { pixelAvatarPaths } from '@/components/ui/avatar/avatarHash';
import { createQRMatrix } from '@/components/ui/qr/qrMatrix';
import { qrShapes } from '@/components/ui/qr/qrShapes';
import { en } from '@/text/en';
import { createTextRuntime } from '@/text/textRuntime';
import { MAX_CHAT_IMAGE_CHARS } from '@/theme/themeSpec';
import { startTestApp } from '../e2e/support/app';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 7;

/**
 * Times `count` calls of `act` as one round, then four times as many, and reports the first time
 * with the ratio of the two. `act` gets the number of the call, so that it can use a different
 * input each time.
 */
async function growth(count: number, act: (n: number) => unknown) {
  const takes = (times: number) =>
    medianMs(ROUNDS, () => {
      // The results are dropped and not awaited, so `act` has to do its work synchronously.
      for (let n = 0; n < times; n++) act(n);
    });
  const time = await takes(count);
  return [`${time.toFixed(1)} ms`, growthLine(time, await takes(4 * count))];
}

/** At this level, version 10 holds 213 bytes. Version 24 holds 911, and has about four times as many modules. */
const qrCodeMs = (bytes: number) =>
  medianMs(3 * ROUNDS, () => qrShapes(createQRMatrix('x'.repeat(bytes), 'medium'), 200));

export const measurements: Measurement[] = [
  {
    name: '100,000 texts looked up',
    wanted: LINEAR_GROWTH,
    run: () => {
      // Created once, before any timing, so that the rounds contain nothing but lookups. With no
      // tables and no device locales, English is the only language at hand.
      const texts = createTextRuntime({
        english: en,
        tables: {},
        deviceLocales: () => [],
        preferredLanguage: 'en',
      });
      return growth(100_000, () => texts.lookUp('settings.title'));
    },
  },
  {
    name: 'outlines of 200 pixelated avatars',
    wanted: LINEAR_GROWTH,
    run: () => growth(200, (n) => pixelAvatarPaths(`person-${n}`)),
  },
  {
    name: 'outlines of a version 10 QR code',
    wanted: LINEAR_GROWTH,
    run: async () => {
      // Version 10 has 57 × 57 = 3,249 modules and version 24 has 113 × 113 = 12,769, which is 3.9
      // times as many. The bytes grow a little more, 4.3 times.
      const time = await qrCodeMs(213);
      return [`${time.toFixed(1)} ms`, growthLine(time, await qrCodeMs(911))];
    },
  },
  {
    name: 'first screen, reloaded, with the largest picture in its theme',
    wanted: 'about as fast as a plain one',
    run: async () => {
      const app = await startTestApp();
      const page = await app.open();
      const reloadMs = () =>
        medianMs(ROUNDS, async () => {
          // Returns as soon as the new document begins to load, so the wait for the sign-in entry
          // decides when a round ends.
          await page.reload({ waitUntil: 'commit' });
          await page.getByTestId('browser-oauth-entry').waitFor();
        });
      // Has to come before the theme is stored, since local storage outlives a reload and every
      // later one would use it.
      const plain = await reloadMs();
      // The prefix counts towards the limit, so the whole URI is exactly as long as the limit
      // allows. The filling is valid Base64 but no real picture.
      const uri = 'data:image/png;base64,'.padEnd(MAX_CHAT_IMAGE_CHARS, 'A');
      const spec = { id: 'mine', name: 'Mine', light: { chat: { kind: 'image', uri } } };
      // The function runs in the page and can't see variables of Node, so the record is passed as
      // an argument. The theme is JSON inside JSON, because the record holds it as a string. The
      // next reload reads it.
      await page.evaluate(
        (record) => localStorage.setItem('default/local-settings', `s${record}`),
        JSON.stringify({ customThemeSpec: JSON.stringify(spec) }),
      );
      const time = await reloadMs();
      await app.close();
      return [`${Math.round(time)} ms, ${(time / plain).toFixed(2)} times a plain theme`];
    },
  },
];
