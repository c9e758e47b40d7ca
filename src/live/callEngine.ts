/** Everything that a call needs once it is dialled. The first call loads this module, and with it LiveKit's client. */
export type { CreateLiveKitRoom as CreateCallRoom } from '@/platform/liveKit';
export { applyRoute, configureDefaultRoute } from './callAudio';
export { describeLiveEndReason } from './liveEndReason';
export { resolveLiveMachine } from './liveRoute';
export { type CallPhase, RtcLiveCall } from './RtcLiveCall';
export { delegateModelFor, liveVoiceParams } from './voiceCatalogue';
