/** The device's audio session and output during a call. */
import { type CallAudioOutput, callAudioSession, installLiveKitGlobals } from '@/platform/liveKit';
import type { CallRoute } from './callRoutes';

const PREFERRED_OUTPUTS: Record<CallRoute, readonly CallAudioOutput[]> = {
  earpiece: ['bluetooth', 'headset', 'earpiece', 'speaker'],
  speaker: ['speaker', 'bluetooth', 'headset', 'earpiece'],
};

/** The call that started the audio session last. */
let user: object | null = null;

export async function prepareRtc(call: object): Promise<void> {
  user = call;
  installLiveKitGlobals();
  await callAudioSession.start();
}

/** A call that ends late leaves the audio session to the next one. */
export async function releaseRtc(call: object): Promise<void> {
  if (user !== call) return;
  user = null;
  await callAudioSession.stop().catch(() => {});
}

/** Sets the preferred outputs before a call starts. If the device refuses, its own choice stays. */
export async function configureDefaultRoute(route: CallRoute): Promise<void> {
  await callAudioSession.configure(PREFERRED_OUTPUTS[route]).catch(() => {});
}

/** Android lists no earpiece while a headset is connected: the sound then comes out there. */
export async function applyRoute(route: CallRoute): Promise<void> {
  try {
    const offered = await callAudioSession.outputs();
    const output = PREFERRED_OUTPUTS[route].find((name) => offered.includes(name));
    if (output) await callAudioSession.select(output);
  } catch {
    // The output was taken away meanwhile, such as a headset that was switched off.
  }
}
