/*
 * Checks the way of a recorded clip from PCM chunks to text: cutting into slices, encoding as MP3
 * or WAV, uploading, and turning to the outside service. The server request, the outside fetch and
 * the log are mocked, and the tests read from the recorded requests what was sent. The MP3 encoder
 * is the real one, except where a test spies on its prototype or hands it a codec of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { publicFetch } from '@/net/publicFetch';
import { transcribeDictation } from '@/sync/api/apiVoice';
import { frontendLog } from '@/utils/tauri';
import { mp3Text } from '../../local-platform/server/soundMeter';
import { transcribeDictationAudio } from './dictationAsr';
import { StreamingMp3Encoder } from './dictationMp3';

// Runs before the imports are evaluated, so a module that reads the variable while loading finds
// it set.
vi.hoisted(() => {
  process.env.NORVO_SPEECH_SERVICE_URL = 'https://speech.example/';
});
vi.mock('@/sync/api/apiVoice', () => ({ transcribeDictation: vi.fn() }));
vi.mock('@/net/publicFetch', () => ({ publicFetch: vi.fn() }));
vi.mock('@/utils/tauri', () => ({ frontendLog: vi.fn() }));

const nls = { token: 'secret', appkey: 'key' };
/**
 * The last 7 samples form a chunk of their own, so that slices have to cross a chunk border: with
 * 1,760,001 samples the first slice takes 1,759,994 + 6 and the second gets the 1 that is left.
 */
const clip = (samples: number) => ({
  chunks: [new Int16Array(samples - 7).fill(900), new Int16Array(7)],
  sampleCount: samples,
});
const requests = () => vi.mocked(transcribeDictation).mock.calls.map(([request]) => request);

// Also clears the recorded calls, which the tests count from zero.
beforeEach(() => {
  vi.mocked(publicFetch).mockReset();
  vi.mocked(transcribeDictation).mockReset();
  vi.mocked(transcribeDictation).mockResolvedValue({ text: 'Words', model: '', elapsedMs: 0 });
});

// A slice holds 110 s × 16,000 = 1,760,000 samples. One sample more makes a second slice, and
// 3,600,000 leave 80,000 for the third.
test.each([
  [1_760_000, [1_760_000]],
  [1_760_001, [1_760_000, 1]],
  [3_600_000, [1_760_000, 1_760_000, 80_000]],
])('a clip of %d samples goes up in slices of %j', async (samples, lengths) => {
  const encoders: number[][] = [];
  // Calls through and only records. All that was appended between two calls of `finish` belongs to
  // one file, hence the clearing there.
  const create = vi.spyOn(StreamingMp3Encoder.prototype, 'append');
  const finish = vi.spyOn(StreamingMp3Encoder.prototype, 'finish').mockImplementation(async () => {
    encoders.push(create.mock.calls.map(([{ length }]) => length));
    create.mockClear();
    return new Uint8Array(1);
  });
  const { chunks, sampleCount } = clip(samples);
  const mp3Encoder = new StreamingMp3Encoder(16_000);
  // Only a clip of one slice uses the caller's encoder, which must have been fed beforehand. For
  // longer clips these chunks would be counted into the first slice as well.
  if (lengths.length === 1) for (const chunk of chunks) mp3Encoder.append(chunk);
  const text = await transcribeDictationAudio({ chunks, sampleCount, mp3Encoder, nls });
  expect(encoders.map((parts) => parts.reduce((sum, part) => sum + part, 0))).toEqual(lengths);
  expect(text).toBe(lengths.map(() => 'Words').join(' '));
  // The spies sit on the shared prototype; left in place, they would reach into the tests that
  // follow.
  finish.mockRestore();
  create.mockRestore();
});

test('an MP3 file lasts as long as the sound', async () => {
  const { chunks, sampleCount } = clip(50_000);
  const mp3Encoder = new StreamingMp3Encoder(16_000);
  for (const chunk of chunks) mp3Encoder.append(chunk);
  await transcribeDictationAudio({ chunks, sampleCount, mp3Encoder });
  const [{ audio, format } = { audio: new Uint8Array(), format: '' }] = requests();
  expect(format).toBe('mp3');
  // 50,000 samples at 16,000 Hz are 3.125 s.
  expect(mp3Text(audio)).toMatch(/, 3 s, 3\.[12] s in all$/);
  // The sound takes 100,000 bytes as 16-bit PCM, so the file has to stay below a quarter of that.
  expect(audio.length).toBeLessThan(sampleCount / 2);
});

test('sound that can not be encoded is uploaded as it is', async () => {
  const mp3Encoder = new StreamingMp3Encoder(16_000, async () => {
    throw new Error('No memory');
  });
  expect(await transcribeDictationAudio({ ...clip(16_000), mp3Encoder })).toBe('Words');
  // 16,000 samples of 2 bytes plus the 44 bytes of the WAV header.
  expect(requests()).toMatchObject([{ format: 'wav', audio: { length: 32_044 } }]);
  expect(frontendLog).toHaveBeenCalledWith(
    '[voice-asr] streaming mp3 encode failed, sending wav: No memory',
    'warn',
  );
});

test('sound that a slow phone would encode for too long is uploaded as it is', async () => {
  let now = 0;
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now);
  // Each call moves the fake clock on by 1.2 s. The encoder is expected to give up after the first
  // one, although much of the sound is still to come.
  const encode = vi.fn(() => {
    now += 1200;
    return new Uint8Array(1);
  });
  const mp3Encoder = new StreamingMp3Encoder(16_000, async () => ({
    encode,
    flush: () => new Uint8Array(1),
  }));
  const { chunks, sampleCount } = clip(1_000_000);
  for (const chunk of chunks) mp3Encoder.append(chunk);
  await transcribeDictationAudio({ chunks, sampleCount, mp3Encoder });
  clock.mockRestore();
  expect(requests()).toMatchObject([{ format: 'wav' }]);
  expect(encode).toHaveBeenCalledTimes(1);
});

test('a long clip that failed in the middle resumes there', async () => {
  const finish = vi.spyOn(StreamingMp3Encoder.prototype, 'finish').mockResolvedValue(new Uint8Array(1));
  vi.mocked(transcribeDictation)
    .mockResolvedValueOnce({ text: 'First', model: '', elapsedMs: 0 })
    .mockRejectedValueOnce(new Error('Busy'));
  // Both calls share `sliceTexts`. The first stores "First" and fails on slice two; the second
  // starts there, which makes 2 + 2 requests rather than 5.
  const long = { ...clip(3_600_000), sliceTexts: [] };
  await expect(transcribeDictationAudio(long)).rejects.toThrow('Busy');
  expect(await transcribeDictationAudio(long)).toBe('First Words Words');
  expect(requests()).toHaveLength(4);
  finish.mockRestore();
});

test('only a short clip that the server fails on goes to the outside service', async () => {
  vi.mocked(transcribeDictation).mockRejectedValue(new Error('Busy'));
  vi.mocked(publicFetch).mockImplementation(async () =>
    Response.json({ status: 20_000_000, result: ' Outside ' }),
  );
  // 960,000 samples are exactly 60 s and still qualify; one sample more does not, and neither does
  // a clip without credentials. Both then fail with the server's own error.
  expect(await transcribeDictationAudio({ ...clip(960_000), nls })).toBe('Outside');
  expect(publicFetch).toHaveBeenCalledWith(
    'https://speech.example/stream/v1/asr?appkey=key&token=secret&format=wav&sample_rate=16000&enable_punctuation_prediction=true&enable_inverse_text_normalization=true&enable_voice_detection=true',
    expect.objectContaining({ method: 'POST' }),
  );
  await expect(transcribeDictationAudio({ ...clip(960_001), nls })).rejects.toThrow('Busy');
  await expect(transcribeDictationAudio(clip(16_000))).rejects.toThrow('Busy');

  vi.mocked(publicFetch).mockResolvedValueOnce(Response.json({ status: 4, message: 'No credit' }));
  // When both services fail, the error of the outside one is reported.
  await expect(transcribeDictationAudio({ ...clip(16_000), nls })).rejects.toThrow('No credit');
  expect(publicFetch).toHaveBeenCalledTimes(2);
});

test('nothing is tried after a cancel', async () => {
  const abort = new AbortController();
  vi.mocked(transcribeDictation).mockImplementation(async () => {
    abort.abort(new Error('Cancelled'));
    throw new Error('Cut off');
  });
  const { signal } = abort;
  // The cancel comes during the request: its error is passed on and the outside service is left
  // alone, despite the credentials.
  await expect(transcribeDictationAudio({ ...clip(16_000), nls, signal })).rejects.toThrow('Cut off');
  // The signal is already aborted here, so the sliced clip stops before its first request and the
  // count stays at one.
  await expect(transcribeDictationAudio({ ...clip(1_760_001), signal })).rejects.toThrow('Cancelled');
  expect(publicFetch).not.toHaveBeenCalled();
  expect(requests()).toHaveLength(1);
});
