/** Opening the text of a large file: its computations in Node, and the preview itself in Chromium. */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { syntaxRows } from '@/components/files/text/syntaxRows';
import { textPreviewMode } from '@/components/files/text/textPreviewMode';
import { fileText } from '@/files/stream/fileText';
import { DESKTOP, startTestApp } from '../e2e/support/app';
import { chatList, openHome, send } from '../e2e/support/chatList';
import { tasksDuring } from './chatPage';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const MIB = 1_048_576;
const ROUNDS = 5;
/**
 * Each piece is plain ASCII, so its length in characters is also its size in bytes. The first is
 * 39 characters and a newline, 40 in all. The other two are the extremes: a single line without a
 * break, and nothing but breaks.
 */
const SHAPES = [
  { name: 'lines of 40 characters', piece: `${'bean '.repeat(8).slice(0, 39)}\n` },
  { name: 'one line', piece: 'x' },
  { name: 'empty lines', piece: '\n' },
];

export const measurements: Measurement[] = [
  ...SHAPES.map(({ name, piece }) => ({
    name: `file preview: bytes of 4 MiB to rows, ${name}`,
    wanted: `below 50 ms, ${LINEAR_GROWTH}`,
    run: async () => {
      const time = (bytes: number) => {
        // Rounds down to whole pieces: 1 MiB of 40-character lines is 26,214 lines, or 1,048,560
        // bytes. The bytes are made outside the timed function, so only decoding, choosing the
        // mode and building rows count.
        const file = new TextEncoder().encode(piece.repeat(Math.floor(bytes / piece.length)));
        return medianMs(ROUNDS, async () => {
          const text = (await fileText(file)) ?? '';
          textPreviewMode('a.md', text);
          syntaxRows(text, 'md');
        });
      };
      const [quarter, whole] = [await time(MIB), await time(4 * MIB)];
      return [`${whole.toFixed(1)} ms`, growthLine(quarter, whole)];
    },
  })),
  {
    name: 'file preview: opening 4 MiB of text',
    wanted: 'no task over 50 ms',
    run: async () => {
      // The sentence has 34 characters with its newline. `repeat` drops the fraction of
      // 123,361.88, which leaves 4,194,274 characters, just under 4 MiB.
      const text = 'The beans stand in the south bed.\n'.repeat((4 * MIB) / 34);
      const server = createServer((_request, response) => {
        // The page comes from another origin than this server, so without the first header the
        // browser would refuse its scripts the answer.
        const headers = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Expose-Headers': '*' };
        // The length in characters serves as the length in bytes, which holds only while the text
        // is ASCII.
        response.writeHead(200, { ...headers, 'Content-Length': text.length }).end(text);
      });
      const app = await startTestApp();
      try {
        // Port 0 lets the system pick a free port, which `address()` can tell only once the server
        // listens.
        await once(server.listen(0, '127.0.0.1'), 'listening');
        const address = server.address();
        const url = `http://127.0.0.1:${typeof address === 'object' ? address?.port : ''}/`;
        const page = await openHome(app, DESKTOP);
        // Must be in place before the preview is pressed: it answers the request for a download
        // with the address of the local server.
        await page.route('**/v1/files/*/download', (route) => route.fulfill({ json: { url } }));
        await send(page, 'show me the samples');
        await chatList(page).getByText('Show 8 more').waitFor();
        const card = chatList(page).getByTestId('attachment-file-card').filter({ hasText: 'Notes.md' });
        // The interval runs from the click until half a second after the first text shows, so that
        // tasks which follow the first rendering count too.
        const tasks = await tasksDuring(page, async () => {
          await card.getByRole('button', { name: 'Preview' }).click();
          await page.getByTestId('file-source-viewport').getByText('The beans').first().waitFor();
          await page.waitForTimeout(500);
        });
        return [`${tasks}`];
      } finally {
        server.close();
        await app.close();
      }
    },
  },
];
