/** What every screen draws with: texts, avatars, QR codes, and a theme at its heaviest. */
import { pixelAvatarPaths } from '@/components/ui/avatar/avatarHash';
import { createQRMatrix } from '@/components/ui/qr/qrMatrix';
import { qrShapes } from '@/components/ui/qr/qrShapes';
import { en } from '@/text/en';
import { createTextRuntime } from '@/text/textRuntime';
import { MAX_CHAT_IMAGE_CHARS } from '@/theme/themeSpec';
import { startTestApp } from '../e2e/support/app';
import { type Measurement, medianMs } from './measure';

const ROUNDS = 7;

async function growth(count: number, act: (n: number) => unknown) {
  const takes = (times: number) =>
    medianMs(ROUNDS, () => {
      for (let n = 0; n < times; n++) act(n);
    });
  const time = await takes(count);
  return {
    time: `${time.toFixed(1)} ms`,
    'fourfold input': `× ${((await takes(4 * count)) / time).toFixed(1)}`,
  };
}

/** Version 10 holds 213 bytes at this level, version 24 holds 911 in about four times its modules. */
const qrCodeMs = (bytes: number) =>
  medianMs(3 * ROUNDS, () => qrShapes(createQRMatrix('x'.repeat(bytes), 'medium'), 200));

export const measurements: Measurement[] = [
  {
    name: '100,000 texts looked up',
    run: () => {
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
    run: () => growth(200, (n) => pixelAvatarPaths(`person-${n}`)),
  },
  {
    name: 'outlines of a version 10 QR code',
    run: async () => {
      const time = await qrCodeMs(213);
      return {
        time: `${time.toFixed(1)} ms`,
        'fourfold input': `× ${((await qrCodeMs(911)) / time).toFixed(1)}`,
      };
    },
  },
  {
    name: 'first screen, reloaded, with the largest picture in its theme',
    run: async () => {
      const app = await startTestApp();
      const page = await app.open();
      const reloadMs = () =>
        medianMs(ROUNDS, async () => {
          await page.reload({ waitUntil: 'commit' });
          await page.getByTestId('browser-oauth-entry').waitFor();
        });
      const plain = await reloadMs();
      const uri = 'data:image/png;base64,'.padEnd(MAX_CHAT_IMAGE_CHARS, 'A');
      const spec = { id: 'mine', name: 'Mine', light: { chat: { kind: 'image', uri } } };
      await page.evaluate(
        (record) => localStorage.setItem('default/local-settings', `s${record}`),
        JSON.stringify({ customThemeSpec: JSON.stringify(spec) }),
      );
      const time = await reloadMs();
      await app.close();
      return { time: `${Math.round(time)} ms`, 'times a plain theme': (time / plain).toFixed(2) };
    },
  },
];
