/**
 * LiveKit's rooms, for calls and remote control: an outside library of some size. Only modules that load on first use
 * may import this one.
 */
import { type CreateLiveKitRoom, createRoom } from './liveKitRoom';

export type * from './liveKitRoom';

export type CallAudioOutput = 'speaker' | 'earpiece' | 'headset' | 'bluetooth';

/** The sound of a call on this device, as far as the platform lets an app choose. */
export type CallAudioSession = {
  /** Must be called before a call, with the preferred output first. Also asks for the permissions for a call. */
  configure(preferredOutputs: readonly CallAudioOutput[]): Promise<void>;
  /** Starts the session anew if it is running. One `stop` ends it all the same. */
  start(): Promise<void>;
  stop(): Promise<void>;
  /** The outputs that can be selected now. */
  outputs(): Promise<readonly string[]>;
  select(output: CallAudioOutput): Promise<void>;
};

/** Does nothing, since browsers have everything that the client needs. */
export function installLiveKitGlobals(): void {}

export const createLiveKitRoom: CreateLiveKitRoom = (events) =>
  createRoom(events, (media) => {
    const element = media.attach();
    return () => void media.detach(element);
  });

/** Browsers choose the output themselves. */
export const callAudioSession: CallAudioSession = {
  configure: async () => {},
  start: async () => {},
  stop: async () => {},
  outputs: async () => [],
  select: async () => {},
};
