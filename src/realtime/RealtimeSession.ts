/**
 * Dictation, as the controls see it: one take at a time for the whole app, whose state stands in the store. What records
 * the speech and transcribes it registers itself here.
 */
import { TokenStorage } from '@/auth/tokenStorage';
import { Modal } from '@/modal/modalManager';
import { createAbortError, withDeadline } from '@/net/abort';
import { fetchNlsToken } from '@/sync/api/apiVoice';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { type TextKey, t } from '@/text';
import { errorText } from '@/utils/errorText';
import { createListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';
import { requestMicrophonePermission, showMicrophonePermissionDeniedAlert } from './microphonePermission';
import type { NlsCredentials, SpeechToTextSession, TranscriptionCallback } from './speechSession';

export type { TranscriptionCallback };

/** Deadline of one stop, with its transcription. */
const STOP_SPEECH_WATCHDOG_MS = 25_000;
/** A stop must have taken this long before a press on a microphone cancels it. */
export const FINISHING_CANCEL_UNLOCK_MS = 3000;
/** Longest wait for whoever had the microphone before. */
const AUDIO_RELEASE_BOUND_MS = 400;

type Request = { sessionId: string; onTranscription: TranscriptionCallback };
type Start = {
  isCancelled: boolean;
  /** Pending while the microphone opens. */
  opening: Promise<void> | null;
};
type Stop = { done: Promise<void>; controller: AbortController; startedAt: number };
type StopAction = (options: { signal: AbortSignal }) => Promise<void>;

const registration = createListeners('speech session');
let session: SpeechToTextSession | null = null;
let onText: TranscriptionCallback | null = null;
/** Kept after its take, for a retry. */
let lastRequest: Request | null = null;
let start: Start | null = null;
let stop: Stop | null = null;
let isBlockedByCall = false;
/** The audio session's latest release, while it is under way. */
let release: Promise<void> | null = null;
/** A stop was requested, but the release of the audio session that follows it isn't in `release` yet. */
let isReleaseUntracked = false;

const ignore = () => {};

/** What records speech; null on a device that can't. */
export const getVoiceSession = (): SpeechToTextSession | null => session;

export const subscribeVoiceSession = registration.subscribe;

export function registerSpeechToTextSession(registered: SpeechToTextSession): void {
  session = registered;
  isReleaseUntracked = false;
  registration.emit();
}

/** The callback that receives the words of the running take. */
export const getTranscriptionCallback = (): TranscriptionCallback | null => onText;

/** The conversation that is being dictated into, or whose take has failed. */
export const getCurrentRealtimeSessionId = (): string | null => storage.getState().realtimeSessionId;

/** Reports refusals and failures to the user itself. */
export async function startSpeechToText(
  sessionId: string,
  onTranscription: TranscriptionCallback,
): Promise<void> {
  if (stop || start) return;
  if (isBlockedByCall) return alertError('i18nLive.dictationInCall');
  if (!session) return;
  if (session.isActive()) {
    if (getCurrentRealtimeSessionId() !== sessionId) alertError('i18nLive.dictationOther');
    return;
  }
  const own: Start = { isCancelled: false, opening: null };
  start = own;
  try {
    await begin(own, session, { sessionId, onTranscription });
  } finally {
    if (start === own) start = null;
  }
}

/** A cancelled start ends after its next wait. It neither opens the microphone nor changes the state of a later one. */
async function begin(own: Start, recorder: SpeechToTextSession, request: Request): Promise<void> {
  await awaitLastAudioRelease();
  if (own.isCancelled) return;
  const { granted, canAskAgain } = await requestMicrophonePermission();
  if (own.isCancelled) return;
  if (!granted) return showMicrophonePermissionDeniedAlert(canAskAgain);

  recorder.clearPendingRetry?.();
  lastRequest = request;
  try {
    storage.getState().setRealtimeStatus('connecting');
    bind(request);
    const credentials = await TokenStorage.getCredentials();
    if (own.isCancelled) return;
    if (!credentials) return giveUp('i18nLive.dictationSignIn');
    const nls = await outsideCredentials();
    if (own.isCancelled) return;
    if (isBlockedByCall) return giveUp('i18nLive.dictationInCall');
    own.opening = recorder.start({ nls });
    await own.opening;
  } catch (error) {
    if (own.isCancelled) return;
    frontendLog(`[dictation] could not start: ${errorText(error)}`, 'warn');
    show('error', 'idle');
    onText = null;
    alertError('errors.voiceServiceUnavailable');
  }
}

/** The outside speech service is only a last resort: dictation works without it. */
async function outsideCredentials(): Promise<NlsCredentials | null> {
  const answer = await fetchNlsToken().catch(() => null);
  return answer?.allowed && answer.token && answer.appkey
    ? { token: answer.token, appkey: answer.appkey }
    : null;
}

/** Resolves once the take is transcribed or has failed. */
export function stopSpeechToText(watchdogMs = STOP_SPEECH_WATCHDOG_MS): Promise<void> {
  if (stop) return stop.done;
  if (!session) return Promise.resolve();
  if (start) {
    start.isCancelled = true;
    start = null;
  }
  isReleaseUntracked = true;
  const recorder = session;
  return runStop((options) => recorder.stop(options), stopTarget(), watchdogMs);
}

function stopTarget(): Request | null {
  const sessionId = getCurrentRealtimeSessionId();
  if (sessionId === null) return null;
  return lastRequest?.sessionId === sessionId
    ? lastRequest
    : { sessionId, onTranscription: onText ?? ignore };
}

/** Transcribes the kept audio of a failed take again, or else records anew. */
export function retrySpeechToText(): Promise<void> {
  if (stop) return stop.done;
  if (!lastRequest) {
    session?.clearPendingRetry?.();
    storage.getState().setRealtimeStatus('disconnected');
    unbind();
    return Promise.resolve();
  }
  const recorder = session;
  if (recorder?.retryLastStop && recorder.hasPendingRetry?.()) {
    const retry: StopAction = async (options) => recorder.retryLastStop?.(options);
    return runStop(retry, lastRequest, STOP_SPEECH_WATCHDOG_MS);
  }
  storage.getState().setRealtimeStatus('disconnected');
  return startSpeechToText(lastRequest.sessionId, lastRequest.onTranscription);
}

/** A failure is the store's state, not an error of this call. The watchdog ends the wait; the action may still finish. */
function runStop(action: StopAction, target: Request | null, watchdogMs: number): Promise<void> {
  const sessionId = target?.sessionId ?? getCurrentRealtimeSessionId();
  if (target) bind(target);
  show('connecting', 'speaking');

  const label = 'Dictation stop watchdog';
  const controller = new AbortController();
  const abort = () => controller.abort(createAbortError(`${label} timed out after ${watchdogMs}ms`));
  const finish = (hasFailed: boolean) => {
    stop = null;
    onText = null;
    show(hasFailed ? 'error' : 'disconnected', 'idle');
    if (!hasFailed && getCurrentRealtimeSessionId() === sessionId) unbind();
  };
  const done = withDeadline(action({ signal: controller.signal }), watchdogMs, label, abort).then(
    () => finish(false),
    () => finish(true),
  );
  stop = { done, controller, startedAt: Date.now() };
  return done;
}

/**
 * Returns false when no stop was running. The stop fails as soon as its upload is aborted; one that needs no upload
 * still succeeds.
 */
export function cancelStoppingSpeechToText(): boolean {
  stop?.controller.abort(createAbortError('Dictation stop cancelled by user'));
  return stop !== null;
}

export function dismissSpeechToTextError(): void {
  cancelStoppingSpeechToText();
  session?.clearPendingRetry?.();
  if (storage.getState().realtimeStatus !== 'error') return;
  show('disconnected', 'idle');
  unbind();
}

/** Whether the audio of a failed take was kept, for this conversation or, without an id, for any. */
export function hasPendingDictationRetry(sessionId?: string): boolean {
  const keptFor = getCurrentRealtimeSessionId() ?? lastRequest?.sessionId;
  if (!keptFor || !session?.hasPendingRetry?.()) return false;
  return sessionId === undefined || sessionId === keptFor;
}

/** When the running stop began, in epoch milliseconds; 0 when none runs. */
export const getStoppingStartedAt = (): number => stop?.startedAt ?? 0;

/** Ends the dictation into this conversation. Resolves to whether there was one that succeeded. */
export async function stopDictationForSend(sessionId: string): Promise<boolean> {
  if (getCurrentRealtimeSessionId() !== sessionId) return false;
  await start?.opening?.catch(ignore);
  if (getCurrentRealtimeSessionId() !== sessionId) return false;
  await stopSpeechToText();
  return getCurrentRealtimeSessionId() === null;
}

/**
 * Blocks dictation until `endCallMicHold`. Resolves when the microphone is free, to whether it was in use. The words of
 * the take still arrive.
 */
export async function releaseDictationForCall(): Promise<boolean> {
  isBlockedByCall = true;
  if (!session) return false;
  await start?.opening?.catch(ignore);
  if (session.isActive()) void stopSpeechToText();
  else if (!stop && !release) return false;
  isReleaseUntracked = false;
  await session.releaseAudio?.();
  return true;
}

export function endCallMicHold(): void {
  isBlockedByCall = false;
}

/** Whoever stops recording reports here when the audio session will be released. The returned promise never rejects. */
export function trackAudioRelease(pending: Promise<unknown>): Promise<void> {
  isReleaseUntracked = false;
  const tracked: Promise<void> = pending.then(ignore, ignore).then(() => {
    if (release === tracked) release = null;
  });
  release = tracked;
  return tracked;
}

/** Waits for the latest release, which would otherwise close an audio session that is opened meanwhile. */
export async function awaitLastAudioRelease(boundMs = AUDIO_RELEASE_BOUND_MS): Promise<void> {
  const releases = [release];
  if (isReleaseUntracked) releases.push(session?.releaseAudio?.() ?? null);
  isReleaseUntracked = false;
  if (releases.some((pending) => pending !== null)) {
    await withDeadline(Promise.all(releases), boundMs).catch(ignore);
  }
}

function bind({ sessionId, onTranscription }: Request): void {
  storage.getState().setRealtimeSessionId(sessionId);
  onText = onTranscription;
}

const unbind = (): void => storage.getState().setRealtimeSessionId(null);

function show(status: StorageState['realtimeStatus'], mode: StorageState['realtimeMode']): void {
  const { setRealtimeStatus, setRealtimeMode } = storage.getState();
  // Set the mode first: together with "connecting" it distinguishes a start from a stop.
  setRealtimeMode(mode);
  setRealtimeStatus(status);
}

function giveUp(reason: TextKey): void {
  storage.getState().setRealtimeStatus('disconnected');
  unbind();
  onText = null;
  alertError(reason);
}

const alertError = (message: TextKey): void => Modal.alert(t('common.error'), t(message));
