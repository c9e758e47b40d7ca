/*
 * Takes dictation from the press on a microphone to the delivered words, with a fake recorder
 * registered as the session and the real store showing the state. The session module keeps its
 * take, its last request and the call hold in module variables, which outlive a test, so the hook
 * after a test stops the take and lifts the hold. Time is faked: deadlines pass when a test
 * advances the clock. Where order matters, a test holds a promise open, checks the state in
 * between and then settles it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import { Modal } from '@/modal/modalManager';
import { fetchNlsToken, type NlsTokenAnswer } from '@/sync/api/apiVoice';
import { storage } from '@/sync/store/storage';
import { type TextKey, t } from '@/text';
import { requestMicrophonePermission } from './microphonePermission';
import {
  awaitLastAudioRelease,
  cancelStoppingSpeechToText,
  dismissSpeechToTextError,
  endCallMicHold,
  getTranscriptionCallback,
  hasPendingDictationRetry,
  registerSpeechToTextSession,
  releaseDictationForCall,
  retrySpeechToText,
  startSpeechToText,
  stopDictationForSend,
  stopSpeechToText,
  trackAudioRelease,
} from './RealtimeSession';

vi.mock('@/sync/api/apiVoice', () => ({ fetchNlsToken: vi.fn() }));
vi.mock('./microphonePermission', { spy: true });

/** A promise that the test settles. */
function pending<T = void>() {
  let [resolve, reject]: [(value: T) => void, (error: Error) => void] = [() => {}, () => {}];
  const promise = new Promise<T>((...settle) => {
    [resolve, reject] = settle;
  });
  return { promise, resolve, reject };
}

/** Records until it is stopped, and transcribes when the test says so. */
class FakeSession {
  recordings = 0;
  isOpen = false;
  kept = false;
  transcription = pending<string>();
  starting: Promise<void> = Promise.resolve();
  released: Promise<void> = Promise.resolve();

  start = vi.fn(async (_options: { nls: unknown }) => {
    this.kept = false;
    await this.starting;
    this.recordings += 1;
    this.isOpen = true;
    storage.setState({ realtimeStatus: 'connected', realtimeMode: 'speaking' });
  });
  stop = vi.fn(async ({ signal }: { signal?: AbortSignal }) => {
    // Read before the flag is cleared: stopping a closed microphone must succeed without waiting
    // for a transcription, as when a start is cancelled early.
    const hadSound = this.isOpen;
    this.isOpen = false;
    if (hadSound) await this.transcribe(signal);
  });
  retryLastStop = vi.fn(({ signal }: { signal?: AbortSignal }) => this.transcribe(signal));
  isActive = () => this.isOpen;
  releaseAudio = () => this.released;
  hasPendingRetry = () => this.kept;
  clearPendingRetry = () => {
    this.kept = false;
  };

  private async transcribe(signal?: AbortSignal) {
    const aborted = new Promise<never>((_, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason));
    });
    try {
      // The callback is looked up before the wait, just after the stop has bound it, so late words
      // still reach the take's owner.
      getTranscriptionCallback()?.(await Promise.race([this.transcription.promise, aborted]), true);
    } catch (error) {
      this.kept = true;
      throw error;
    }
  }
}

let session: FakeSession;
const onText = vi.fn();
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();

const state = () => {
  const { realtimeStatus, realtimeMode, realtimeSessionId } = storage.getState();
  return [realtimeStatus, realtimeMode, realtimeSessionId];
};
const alerts = () => alert.mock.calls.map(([, message]) => message);
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.mocked(requestMicrophonePermission).mockResolvedValue({ granted: true });
  vi.mocked(fetchNlsToken).mockResolvedValue({ allowed: false });
  vi.spyOn(TokenStorage, 'getCredentials').mockResolvedValue(credentialsOf('ada'));
  session = new FakeSession();
  registerSpeechToTextSession(session);
});
afterEach(async () => {
  // Otherwise the stop below could wait for a deadline that the fake clock never reaches. A
  // transcription that is already settled stays as it is.
  session.transcription.resolve('');
  await stopSpeechToText();
  endCallMicHold();
  vi.useRealTimers();
});

test("a take's text goes to whoever began it, and two stops wait for the same end", async () => {
  vi.mocked(fetchNlsToken).mockResolvedValue({ allowed: true, token: 't', appkey: 'k' });
  await startSpeechToText('a', onText);
  expect(state()).toEqual(['connected', 'speaking', 'a']);
  expect(session.start).toHaveBeenCalledWith({ nls: { token: 't', appkey: 'k' } });

  await startSpeechToText('b', vi.fn());
  expect(alerts()).toEqual([t('i18nLive.dictationOther')]);
  expect(await stopDictationForSend('b')).toBe(false);

  const stopping = stopSpeechToText();
  // `toBe` compares identity: the second stop gets the very promise of the first and begins no
  // other upload.
  expect(stopSpeechToText()).toBe(stopping);
  expect(state()).toEqual(['connecting', 'speaking', 'a']);
  session.transcription.resolve('hello');
  await stopping;
  expect(onText.mock.calls).toEqual([['hello', true]]);
  expect(state()).toEqual(['disconnected', 'idle', null]);
});

test('a double press opens one microphone', async () => {
  const permission = pending<{ granted: boolean }>();
  vi.mocked(requestMicrophonePermission).mockReturnValue(permission.promise);
  // The first call sets the module's `start` before it waits for anything, so the second returns
  // at once.
  const presses = [startSpeechToText('a', onText), startSpeechToText('a', onText)];
  await settle();
  permission.resolve({ granted: true });
  await Promise.all(presses);
  expect(session.recordings).toBe(1);
});

test.each([
  ['a stop', () => stopSpeechToText()],
  ['a send', () => stopDictationForSend('a')],
])('%s during the start keeps the microphone closed, and a new start need not wait', async (_, end) => {
  const answer = pending<NlsTokenAnswer>();
  vi.mocked(fetchNlsToken).mockReturnValueOnce(answer.promise);
  const starting = startSpeechToText('a', onText);
  // Lets the start reach the token request. The conversation is bound by then, but
  // `recorder.start` has not been called, so `opening` is null and a send has nothing to wait for.
  await settle();
  expect(state()).toEqual(['connecting', 'idle', 'a']);
  await end();
  expect(state()).toEqual(['disconnected', 'idle', null]);

  await startSpeechToText('b', onText);
  // The cancelled start wakes up here. It must see `isCancelled` and return before
  // `recorder.start`, or `recordings` would be 2.
  answer.resolve({ allowed: false });
  await starting;
  expect([session.recordings, ...state()]).toEqual([1, 'connected', 'speaking', 'b']);
});

// Giving up clears the conversation id, while a microphone that fails to open keeps `a` bound in
// the `error` state, so the failure still belongs to a conversation.
test.each<[string, () => void, TextKey, unknown[]]>([
  [
    'nobody is signed in',
    () => vi.spyOn(TokenStorage, 'getCredentials').mockResolvedValue(null),
    'i18nLive.dictationSignIn',
    ['disconnected', 'idle', null],
  ],
  [
    'the microphone does not open',
    () => session.start.mockRejectedValue(new Error('busy')),
    'errors.voiceServiceUnavailable',
    ['error', 'idle', 'a'],
  ],
  [
    'a call begins meanwhile',
    () =>
      vi.mocked(fetchNlsToken).mockImplementation(async () => {
        // The hold falls between the start's first check and the opening of the microphone, so the
        // module checks again after the token answer. The `offline` error is swallowed and must
        // not decide which alert appears.
        await releaseDictationForCall();
        throw new Error('offline');
      }),
    'i18nLive.dictationInCall',
    ['disconnected', 'idle', null],
  ],
])('when %s, the start says so', async (_, arrange, text, ends) => {
  arrange();
  await startSpeechToText('a', onText);
  expect(alerts()).toEqual([t(text)]);
  expect(state()).toEqual(ends);
});

test('a stop that takes too long fails, and its sound can be tried again or dismissed', async () => {
  await startSpeechToText('a', onText);
  const stopping = stopSpeechToText();
  // One millisecond short of the 25,000 ms deadline the stop still runs. The next one aborts its
  // signal, the fake rejects, and the sound is kept for `a`.
  await vi.advanceTimersByTimeAsync(24_999);
  expect(state()).toEqual(['connecting', 'speaking', 'a']);
  await vi.advanceTimersByTimeAsync(1);
  await stopping;
  expect(state()).toEqual(['error', 'idle', 'a']);
  expect([hasPendingDictationRetry('a'), hasPendingDictationRetry('b')]).toEqual([true, false]);
  expect(session.stop.mock.lastCall?.[0].signal?.reason.message).toBe(
    'Dictation stop watchdog timed out after 25000ms',
  );

  const retrying = retrySpeechToText();
  expect(cancelStoppingSpeechToText()).toBe(true);
  await retrying;
  expect(state()).toEqual(['error', 'idle', 'a']);

  // The fake's transcription has been open through a timeout and a cancel; settling it lets this
  // attempt succeed. `recordings` stays at 1 because both retries use the kept sound.
  session.transcription.resolve('at last');
  await retrySpeechToText();
  expect(onText.mock.calls).toEqual([['at last', true]]);
  expect([session.recordings, ...state()]).toEqual([1, 'disconnected', 'idle', null]);
  expect(cancelStoppingSpeechToText()).toBe(false);
});

test('a dismissed failure leaves nothing to retry, and a retry without sound records anew', async () => {
  // A microphone that never opened leaves no sound, so the retry goes through a full start with
  // the remembered request. The rejection holds for one call, so that start succeeds.
  session.start.mockRejectedValueOnce(new Error('busy'));
  await startSpeechToText('a', onText);
  await retrySpeechToText();
  expect(state()).toEqual(['connected', 'speaking', 'a']);

  session.transcription.reject(new Error('offline'));
  // False although the stop has ended: a failed take keeps its conversation id, and a cleared id
  // is what counts as success.
  expect(await stopDictationForSend('a')).toBe(false);
  dismissSpeechToTextError();
  expect([hasPendingDictationRetry(), ...state()]).toEqual([false, 'disconnected', 'idle', null]);
});

test('a call waits until the microphone is free, not for the words, which still arrive', async () => {
  const released = pending();
  session.released = released.promise;
  const opened = pending();
  session.starting = opened.promise;
  const starting = startSpeechToText('a', onText);
  await settle();
  const hasReleased = vi.fn();
  // The call comes while the microphone is still opening and has to wait for that, because a
  // recorder that isn't active yet would not be stopped.
  const releasing = releaseDictationForCall().then(hasReleased);
  opened.resolve();
  await starting;
  await settle();
  expect([session.isOpen, hasReleased.mock.calls.length]).toEqual([false, 0]);
  released.resolve();
  await releasing;
  expect(hasReleased).toHaveBeenCalledWith(true);

  // The call has already gone on, yet the stop it left running in the background still delivers
  // its words.
  session.transcription.resolve('one more thing');
  await settle();
  expect(onText.mock.calls).toEqual([['one more thing', true]]);
  await startSpeechToText('a', onText);
  expect(alerts()).toEqual([t('i18nLive.dictationInCall')]);
  endCallMicHold();
  await startSpeechToText('a', onText);
  expect(session.recordings).toBe(2);
});

test('the next take waits for the last release of the microphone, but not for ever', async () => {
  const [first, second] = [pending(), pending()];
  void trackAudioRelease(first.promise);
  void trackAudioRelease(second.promise);
  const goesOn = vi.fn();
  void awaitLastAudioRelease().then(goesOn);
  // Settling the older release changes nothing: the module holds the latest one, `second`, and an
  // older one may not clear it.
  first.resolve();
  await vi.advanceTimersByTimeAsync(399);
  expect(goesOn).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(goesOn).toHaveBeenCalled();
  second.reject(new Error('gone'));
  // Lets the rejection clear the tracked release. The wait after it must return by itself, since
  // the clock no longer moves and a leftover release would hang the test.
  await settle();
  await awaitLastAudioRelease();
});
