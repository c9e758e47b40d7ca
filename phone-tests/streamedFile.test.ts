/** A phone shows a computer's files through its own file cache. */
import { beforeAll, expect, test } from '@jest/globals';
import { encodePathParam } from '@/components/fileCards/filePathParam';
import { createLoopbackServer } from '@/platform/fileStreamModule.fixture';
import { outside } from './support/outside';
import { find, press, see, send, signIn, startApp, visit } from './support/phone';

const loopback = createLoopbackServer();

beforeAll(async () => {
  Object.assign(expo.modules, { FileStreamProxy: loopback });
  await startApp();
  await signIn();
  await send('show me the samples');
  await see('Show 8 more');
});

const open = (name: string) => visit(`/session/welcome/file?path=${encodePathParam(`samples/${name}`)}`);

test("a text is fetched once, and then read from the phone's cache", async () => {
  await open('Notes.md');
  await see('Buy seeds');
  await see('Showing local cache (not verified with server)');
  await open('Notes.md');
  await see('Loaded from local cache');
  await see('Buy seeds');
});

test('a video plays from the phone itself while it is being downloaded', async () => {
  await open('Sunset.mp4');
  const { player } = (await find('file-player')).props;
  const answer = await outside.network.fetch(player.source, { headers: { Range: 'bytes=4-7' } });
  expect([answer.status, await answer.text()]).toEqual([206, 'ftyp']);
  await press('streamed-file-download');
  await see('Showing local cache (not verified with server)');
  expect((await find('file-player')).props.player.source).toMatch(/^file:.*\.mp4$/);
  await loopback.stop();
});
