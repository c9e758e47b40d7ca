/** The app's one voice call: its state, and what the user does to it. */
import { Modal } from '@/modal/modalManager';
import { endCallMicHold, releaseDictationForCall } from '@/realtime/RealtimeSession';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { lazyModule } from '@/utils/lazyModule';
import { createListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';
import type { CallPhase, CreateCallRoom, RtcLiveCall } from './callEngine';
import { type CallRoute, defaultCallRoute, nextRoute } from './callRoutes';

type CallContact = { id: string; name: string };

export type ActiveCallState = {
  contact: CallContact;
  phase: CallPhase;
  /** How loud the one who speaks is, from 0 to 1. */
  level: number;
  micOn: boolean;
  route: CallRoute;
  /** The call screen is shrunk to its bubble. */
  minimized: boolean;
  /** When the call came up, in epoch milliseconds; null while it is connecting. */
  startedAt: number | null;
  /** The conversation that the machine opened for the call. */
  sessionId: string | null;
};

type DialOptions = {
  /** The machine that serves the call; without one, the machine that fits best. */
  machineId?: string | null;
  answeringIncoming?: boolean;
  /** Further parameters of the call, such as the persona's id. */
  extra?: Readonly<Record<string, unknown>>;
};

type ActiveCall = { engine: RtcLiveCall; state: ActiveCallState; unsubscribe: () => void };

const callEngine = lazyModule('the call engine', () => import('./callEngine'));
const listeners = createListeners('active call');
let active: ActiveCall | null = null;
let createRoom: CreateCallRoom | undefined;

export const subscribeActiveCall = listeners.subscribe;
export const getActiveCall = (): ActiveCallState | null => active?.state ?? null;
export const isInCall = (): boolean => active !== null;

/** Loads ahead what a call needs, so that it starts at once when it is answered. */
export const loadCallEngine = () => void callEngine.load().catch(() => {});

/** Puts another kind of room in LiveKit's place for the calls that follow; for tests and the page of controls. */
export function replaceCallRooms(create: CreateCallRoom | undefined): void {
  createRoom = create;
}

/** Resolves when the call is up. Fails with a text for the user, and shows none itself. */
export async function dial(contact: CallContact, options: DialOptions = {}): Promise<void> {
  refuseSecondCall();
  const { RtcLiveCall, resolveLiveMachine, ...engineParts } = await callEngine.load();
  refuseSecondCall();

  const engine = new RtcLiveCall(options.machineId || resolveLiveMachine(), createRoom);
  const call: ActiveCall = {
    engine,
    state: {
      contact,
      phase: 'idle',
      level: 0,
      micOn: true,
      route: defaultCallRoute(),
      minimized: false,
      startedAt: null,
      sessionId: null,
    },
    unsubscribe: () => {},
  };
  active = call;
  call.unsubscribe = engine.subscribe((report) => update(call, report));
  engine.onEnded = (reason) => {
    const { startedAt } = call.state;
    const wasActive = leave(call);
    if (wasActive && startedAt !== null)
      showEndReason(call, options, engineParts.describeLiveEndReason(reason));
  };

  try {
    if (await releaseDictationForCall()) frontendLog('[live] stopped dictation before joining call', 'info');
    await engineParts.configureDefaultRoute(call.state.route);
    const { settings } = storage.getState();
    const deepProfileId = engineParts.delegateModelFor(settings.voiceDelegateProfileId);
    await engine.dial(contact.id, {
      ...engineParts.liveVoiceParams(settings),
      ...(deepProfileId && { deepProfileId }),
      ...options.extra,
    });
    update(call, { startedAt: Date.now(), sessionId: engine.sessionId });
    // The user may have chosen the speaker while the call was connecting.
    if (active === call && call.state.route === 'speaker') await engineParts.applyRoute('speaker');
  } catch (error) {
    const entry = options.answeringIncoming ? 'answer-incoming' : 'dial';
    frontendLog(`[live-dial] entry=${entry} failed: ${errorText(error)}`, 'warn');
    leave(call);
    throw error;
  }
}

/** Resolves when the room, the microphone and the machine's part of the call are released. */
export async function hangup(): Promise<void> {
  const call = active;
  if (!call) return;
  clear(call);
  await call.engine.hangup();
}

export function setMinimized(minimized: boolean): void {
  if (active && active.state.minimized !== minimized) update(active, { minimized });
}

export function toggleMic(): void {
  if (!active) return;
  const micOn = !active.state.micOn;
  active.engine.setMicEnabled(micOn);
  update(active, { micOn });
}

export function toggleRoute(): void {
  if (!active) return;
  const route = nextRoute(active.state.route);
  update(active, { route });
  void callEngine.loaded()?.applyRoute(route);
}

function refuseSecondCall(): void {
  if (active) throw new Error(t('i18nLive.alreadyCalling'));
}

/** Ignores late reports of an earlier call. */
function update(call: ActiveCall, change: Partial<ActiveCallState>): void {
  if (active !== call) return;
  call.state = { ...call.state, ...change };
  listeners.emit();
}

function clear(call: ActiveCall): void {
  call.unsubscribe();
  active = null;
  listeners.emit();
}

/** Returns false if the call had been hung up here. */
function leave(call: ActiveCall): boolean {
  const wasActive = active === call;
  if (wasActive) clear(call);
  // A call that ends late must not hand the microphone of the next one to dictation.
  if (!active) endCallMicHold();
  return wasActive;
}

function showEndReason(
  { engine, state }: ActiveCall,
  { machineId }: DialOptions,
  reason: string | null,
): void {
  const redial = () =>
    dial(state.contact, { machineId }).catch((error: unknown) =>
      Modal.alert(t('common.error'), errorText(error)),
    );
  if (reason) {
    Modal.alert(t('i18nLive.callEnded'), reason);
  } else if (engine.droppedByNetwork) {
    Modal.alert(t('i18nLive.callEnded'), t('i18nLive.callDroppedNetwork'), [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('i18nLive.redial'), onPress: () => void redial() },
    ]);
  }
}
