/*
 * Checks what the dictation calls send and how they read the answers, with `authedFetch` mocked so
 * that neither a token nor a network is needed. Each `answerWith` queues one response for the next
 * call, so it has to come before that call.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setServerUrl } from '../server/serverConfig';
import { fetchNlsToken, rewriteDictation, transcribeDictation } from './apiVoice';
import { authedFetch } from './authedFetch';

vi.mock('./authedFetch', () => ({ authedFetch: vi.fn() }));

beforeEach(() => setServerUrl('https://norvo.example'));

const answerWith = (body: string, status = 200) =>
  vi.mocked(authedFetch).mockResolvedValueOnce(new Response(body, { status }));

test('a clip goes up as Base64, and its text comes back trimmed', async () => {
  answerWith('{"text":" Hello ","model":"m","elapsedMs":5}');
  // The bytes 251 and 255 encode to `+/8=`, which shows the standard Base64 alphabet: the URL-safe
  // one would give `-_8=`.
  const clip = { audio: Uint8Array.of(251, 255), format: 'mp3', sampleRate: 16_000 } as const;
  expect(await transcribeDictation(clip)).toEqual({ text: 'Hello', model: 'm', elapsedMs: 5 });
  expect(authedFetch).toHaveBeenLastCalledWith(
    'https://norvo.example/v1/voice/transcribe',
    expect.objectContaining({
      body: '{"audio":"+/8=","format":"mp3","sampleRate":16000,"polish":true}',
      timeoutMs: 10_000,
    }),
  );
  // A page of HTML is a parse error, which counts as an empty object, and the schema then fills in
  // its defaults.
  answerWith('<html>');
  expect(await transcribeDictation(clip)).toEqual({ text: '', model: '', elapsedMs: 0 });
});

test('an answer that breaks off is a failure and not an empty text', async () => {
  // The stream fails with a `TypeError`, which is no parse error, so `readText` throws it on.
  const body = new ReadableStream({ start: (stream) => stream.error(new TypeError('terminated')) });
  vi.mocked(authedFetch).mockResolvedValueOnce(new Response(body));
  await expect(rewriteDictation('Hello')).rejects.toThrow('terminated');
});

test.each([
  ['{"error":"No credit"}', 'No credit'],
  ['', 'Dictation rewrite failed: 500'],
])('a refusal with %j', async (body, message) => {
  answerWith(body, 500);
  await expect(rewriteDictation('Hello')).rejects.toThrow(message);
});

test('a server without an outside speech service has no credentials for it', async () => {
  answerWith('', 400);
  expect(await fetchNlsToken()).toEqual({ allowed: false });
  answerWith('{}', 403);
  await expect(fetchNlsToken()).rejects.toThrow('NLS token request failed: 403');
});
