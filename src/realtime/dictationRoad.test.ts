/** Dictation against the platform's own stream and upload, while the stream breaks in the middle. */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import WebSocket from 'ws';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { setServerUrl } from '@/sync/server/serverConfig';
import { startTestPlatform, type TestPlatform } from '../../local-platform/server/testPlatform';
import { transcribeDictationAudio } from './dictationAsr';
import { StreamingMp3Encoder } from './dictationMp3';
import { StreamingDictationController } from './StreamingDictationController';

const SAMPLE_RATE = 16_000;
/**
 * At 16,000 samples a second a block lasts 128 ms, so `say(30)` below speaks 3.84 s.
 */
const BLOCK_SAMPLES = 2048;

let running: TestPlatform;
let token: string;

beforeAll(async () => {
  // Node.js 20 has no WebSocket.
  vi.stubGlobal('WebSocket', WebSocket);
  running = await startTestPlatform();
  const signedIn = await running.signIn();
  token = signedIn.accessToken;
  // The controller is handed the address and the token in its options. The upload call below gets
  // neither as an argument, so both are set up outside the controller as well.
  setServerUrl(running.platform.url);
  await TokenStorage.setCredentials(credentialsFromAuthResponse(AuthTokensSchema.parse(signedIn)));
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await running.end();
});

// The last column is the way by which the text must have come. Zero `times` becomes a null fault
// and skips the loop of breaks, so the first row is a single undisturbed `say(30)`.
test.each([
  ['whole', 0, 0, 'stream'],
  ['broken before its first word', 500, 1, 'stream'],
  ['broken after its first word', 2500, 1, 'upload'],
  ['broken again and again', 1500, 3, 'upload'],
])('all that was said arrives by a stream that is %s', async (_, afterMs, times, via) => {
  await running.platform.faults.cause({ speechBreak: times > 0 ? { afterMs, times } : null });
  const failed = vi.fn();
  const take = new StreamingDictationController({
    isEnabled: () => true,
    getServerUrl: () => running.platform.url,
    getToken: async () => token,
    onInterim: () => {},
    reportFailure: failed,
    reconnectDelayMs: 1,
  });
  take.begin();
  const say = (blocks: number) => {
    for (let block = 0; block < blocks; block += 1) take.push(new Int16Array(BLOCK_SAMPLES).fill(3000));
  };
  for (let broken = 0; broken < times; broken += 1) {
    say(30);
    // The mock is not reset between rounds, so its calls add up: the last row waits for 1, then 2,
    // then 3.
    await vi.waitFor(() => expect(failed).toHaveBeenCalledTimes(broken + 1));
    // A take that ended before the next stream began would be uploaded.
    await vi.waitFor(() => expect(take.current?.isReconnecting).toBe(false));
  }
  say(30);
  const result = await take.end(({ chunks, sampleCount }) => {
    const mp3Encoder = new StreamingMp3Encoder(SAMPLE_RATE);
    for (const chunk of chunks) mp3Encoder.append(chunk);
    return transcribeDictationAudio({ chunks, sampleCount, mp3Encoder });
  });
  // Adds up the lengths that the text names: "3.84 s in all" twice gives 7.68. Sound that was lost
  // or recognised twice moves the sum away from what was said.
  const recognised = [...result.text.matchAll(/([\d.]+) s in all/g)].reduce(
    (sum, [, s]) => sum + Number(s),
    0,
  );
  const said = take.totalSamples / SAMPLE_RATE;
  // An MP3 file is longer than its sound by a frame or three.
  expect(recognised).toBeGreaterThan(said - 0.1 * take.segmentCount);
  // With 3.84 s said in one segment, the sum must lie between 3.74 and 4.04. Each further segment
  // widens both margins.
  expect(recognised).toBeLessThan(said + 0.2 * take.segmentCount);
  expect(result.via).toBe(via);
});
