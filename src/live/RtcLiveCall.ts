/** One voice call from dialling to clean-up: its start on the machine, its room, the microphone and the levels. */

import { withDeadline } from '@/net/abort';
import { type CreateLiveKitRoom, createLiveKitRoom, type LiveKitRoom } from '@/platform/liveKit';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { KeepAwake } from '@/utils/KeepAwake';
import { createListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';
import { prepareRtc, releaseRtc } from './callAudio';
import { hangupLiveCall, startLiveCall } from './liveCallDaemon';
import { describeLiveEndReason, isNetworkDisconnect } from './liveEndReason';
import { liveRoute } from './liveRoute';

/** "listening" while the user speaks, "speaking" while the contact does. */
export type CallPhase = 'idle' | 'connecting' | 'listening' | 'speaking';

export type CallReport = { phase: CallPhase; level: number };

const PREPARE_TIMEOUT_MS = 10_000;
const CONNECT_TIMEOUT_MS = 15_000;
const PUBLISH_TIMEOUT_MS = 10_000;
/** Short, because a network failure that ended the call also keeps the machine from answering. */
const END_REASON_TIMEOUT_MS = 3000;
const LEVEL_PERIOD_MS = 120;
/** Levels up to this one count as silence. */
const SILENCE_LEVEL = 0.02;
/** Speech seldom comes near the full level. */
const LEVEL_GAIN = 3;

/** Each call has a tag of its own: one that ends late must not let the device sleep during the next. */
let callCount = 0;

const isContact = (identity: string) => identity.startsWith('contact:');

export class RtcLiveCall {
  /** The conversation that the machine opened for the call. */
  sessionId: string | null = null;
  /** The room closed for a reason of the network, before the call was ended here. */
  droppedByNetwork = false;
  /** Called once, after the clean-up, with the machine's reason. */
  onEnded: ((reason: string | null) => void) | null = null;

  private room: LiveKitRoom | null = null;
  private callId: string | null = null;
  private report: CallReport = { phase: 'idle', level: 0 };
  private isMicOn = true;
  private isReconnecting = false;
  private endedReason: string | null = null;
  private levelTimer: ReturnType<typeof setInterval> | undefined;
  private preparing: Promise<void> | undefined;
  private publishing: Promise<void> | undefined;
  private cleaning: Promise<void> | undefined;
  private readonly playing: (() => void)[] = [];
  private readonly reports = createListeners<[CallReport]>('call');
  private readonly keepAwake = new KeepAwake(`norvo-live-call-${++callCount}`);
  private readonly hangupRequest = new AbortController();

  constructor(
    private readonly machineId: string | null,
    private readonly createRoom: CreateLiveKitRoom = createLiveKitRoom,
  ) {}

  /** The handler is called at once and on every change. */
  subscribe(handler: (report: CallReport) => void): () => void {
    handler(this.report);
    return this.reports.subscribe(handler);
  }

  /** Resolves when the call is up; fails with a text for the user. */
  async dial(contactId: string, extra: Readonly<Record<string, unknown>>): Promise<void> {
    this.emit('connecting');
    const route = liveRoute(this.machineId);
    const { callId, sessionId, rtc } = await startLiveCall(
      route,
      contactId,
      extra,
      this.hangupRequest.signal,
    );
    if (this.isEnded() || !rtc) {
      void hangupLiveCall(this.machineId, callId);
      throw new Error(t(this.isEnded() ? 'i18nLive.callCancelled' : 'i18nLive.rtcMissing'));
    }
    this.callId = callId;
    this.sessionId = sessionId ?? null;
    try {
      await this.join(rtc.url, rtc.token);
    } catch (error) {
      await this.hangup();
      const reason = describeLiveEndReason(this.endedReason);
      const stage = reason
        ? `rtc-join after provider ended: ${this.endedReason} (${errorText(error)})`
        : `rtc-join: ${errorText(error)}`;
      frontendLog(`[live-dial] stage=${stage}`, 'warn');
      throw reason ? new Error(reason) : error;
    }
  }

  /** Also works before the room is open: a call that is muted while it connects starts muted. */
  setMicEnabled(isOn: boolean): void {
    this.isMicOn = isOn;
    this.room?.setMicrophoneEnabled(isOn).catch((error: unknown) => {
      frontendLog(`[live-rtc] mic switch failed: ${errorText(error)}`, 'warn');
    });
  }

  /** May be called at any time, also repeatedly. Resolves when everything is released. */
  hangup(): Promise<void> {
    this.hangupRequest.abort();
    this.cleaning ??= Promise.resolve().then(() => this.cleanUp());
    return this.cleaning;
  }

  private isEnded(): boolean {
    return this.hangupRequest.signal.aborted;
  }

  private emit(phase: CallPhase, level = this.report.level): void {
    if (this.report.phase === phase && this.report.level === level) return;
    this.report = { phase, level };
    this.reports.emit(this.report);
  }

  private async join(url: string, token: string): Promise<void> {
    this.preparing = withDeadline(prepareRtc(this), PREPARE_TIMEOUT_MS, 'LiveKit audio session');
    await this.preparing;
    if (this.isEnded()) throw new Error(t('i18nLive.callCancelled'));

    const room = this.openRoom();
    this.room = room;
    try {
      await withDeadline(room.connect(url, token), CONNECT_TIMEOUT_MS, 'LiveKit room.connect');
    } catch (error) {
      this.requireCurrent(room);
      throw new Error(t('i18nLive.rtcJoinFailed', { error: errorText(error) }));
    }
    this.requireCurrent(room);
    this.publishing = withDeadline(this.publishMic(room), PUBLISH_TIMEOUT_MS, 'LiveKit publishMic');
    await this.publishing;
    this.requireCurrent(room);
    await this.keepAwake.acquire();
    this.requireCurrent(room);
    this.levelTimer = setInterval(() => this.sampleLevels(room), LEVEL_PERIOD_MS);
    this.emit('idle');
  }

  /** Throws once the clean-up has begun, so that nothing that was waiting meanwhile goes on. */
  private requireCurrent(room: LiveKitRoom): void {
    if (this.room !== room) throw new Error(t('i18nLive.callCancelled'));
  }

  private openRoom(): LiveKitRoom {
    const whileCurrent = (run: () => void) => () => {
      if (this.room === room) run();
    };
    const room: LiveKitRoom = this.createRoom({
      trackSubscribed: (track) => {
        if (track.kind === 'audio' && this.room === room) this.playing.push(track.play());
      },
      participantDisconnected: (identity) => {
        if (isContact(identity)) void this.hangup();
      },
      reconnecting: whileCurrent(() => {
        this.isReconnecting = true;
        this.emit('connecting');
      }),
      reconnected: whileCurrent(() => {
        this.isReconnecting = false;
        this.emit('idle');
      }),
      disconnected: (reason) => {
        if (this.room !== room) return;
        if (!this.isEnded()) this.droppedByNetwork = isNetworkDisconnect(reason);
        void this.hangup();
      },
    });
    return room;
  }

  /** Another app may have used the microphone, so the second try follows a restart of the audio session. */
  private async publishMic(room: LiveKitRoom): Promise<void> {
    try {
      await this.enableMic(room);
      return;
    } catch (error) {
      frontendLog(`[live-rtc] mic publish failed: ${errorText(error)}`, 'warn');
      if (this.room !== room) throw new Error(t('i18nLive.micFailed', { error: errorText(error) }));
    }
    await prepareRtc(this);
    this.requireCurrent(room);
    try {
      await this.enableMic(room);
      frontendLog('[live-rtc] mic publish recovered after audio session restart', 'info');
    } catch (error) {
      if (this.room !== room) throw error;
      frontendLog(`[live-rtc] mic publish retry failed: ${errorText(error)}`, 'error');
      throw new Error(t('i18nLive.micFailed', { error: errorText(error) }));
    }
  }

  private async enableMic(room: LiveKitRoom): Promise<void> {
    await room.setMicrophoneEnabled(this.isMicOn);
    // The call was muted or hung up while the device was still opening the microphone.
    if (!this.isMicOn || this.room !== room) await room.setMicrophoneEnabled(false);
  }

  private sampleLevels(room: LiveKitRoom): void {
    if (this.isReconnecting) return;
    const contact = room.remoteParticipants().find(({ identity }) => isContact(identity));
    const remote = contact?.audioLevel ?? 0;
    const local = room.localAudioLevel();
    if (remote > SILENCE_LEVEL) this.emit('speaking', Math.min(1, remote * LEVEL_GAIN));
    else if (local > SILENCE_LEVEL) this.emit('listening', Math.min(1, local * LEVEL_GAIN));
    else this.emit('idle', 0);
  }

  private async cleanUp(): Promise<void> {
    const awakeReleased = this.keepAwake.release();
    const { room, callId } = this;
    this.room = null;
    this.callId = null;
    const ending = callId ? this.askEndReason(callId) : null;
    clearInterval(this.levelTimer);
    for (const stop of this.playing.splice(0)) stop();

    await settled(room?.disconnect());
    await settled(this.preparing);
    await settled(this.publishing);
    if (this.publishing) await settled(room?.setMicrophoneEnabled(false));
    await awakeReleased;
    await releaseRtc(this);

    this.endedReason = await ending;
    this.emit('idle', 0);
    this.onEnded?.(this.endedReason);
    this.onEnded = null;
  }

  private askEndReason(callId: string): Promise<string | null> {
    const answer = hangupLiveCall(this.machineId, callId);
    return withDeadline(answer, END_REASON_TIMEOUT_MS, 'live-call-hangup').catch(() => null);
  }
}

/** Ignores a failure, so that the clean-up goes on. */
const settled = (step: Promise<void> | undefined) => step?.catch(() => {});
