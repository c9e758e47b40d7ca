/** What a call needs once it is dialled: loaded by then, and with it the client of LiveKit. */
export type { CreateLiveKitRoom as CreateCallRoom } from '@/platform/liveKit';
export { applyRoute, configureDefaultRoute } from './callAudio';
export { describeLiveEndReason } from './liveEndReason';
export { resolveLiveMachine } from './liveRoute';
export { type CallPhase, RtcLiveCall } from './RtcLiveCall';
export { delegateModelFor, liveVoiceParams } from './voiceCatalogue';
