/** The connection to the room in which a computer shares its screen. */

import { withDeadline } from '@/net/abort';
import type { CreateLiveKitRoom, LiveKitRoom, LiveKitTrack } from '@/platform/liveKit';
import { lazyModule } from '@/utils/lazyModule';
import type { Size } from '@/utils/letterbox';

/** The controlled computer's identity in the room. */
const HOST_IDENTITY = 'host';
const REMOTE_RTC_CONNECT_TIMEOUT_MS = 15_000;
const REMOTE_RTC_SEND_TIMEOUT_MS = 5_000;

export type LinkState = 'idle' | 'connecting' | 'connected' | 'reconnecting' | 'disconnected';

export type RemoteVideo = {
  track: LiveKitTrack;
  /** The size of the computer's picture, in pixels. Null until it is known. */
  size: Size | null;
};

type RemoteLinkHandlers = {
  state(state: LinkState): void;
  video(video: RemoteVideo | null): void;
  hostLeft(): void;
  data(bytes: Uint8Array, topic: string | undefined): void;
};

export type RemoteLink = {
  connect(url: string, token: string, handlers: RemoteLinkHandlers): Promise<void>;
  send(bytes: Uint8Array, topic: string): Promise<void>;
  disconnect(): void;
};

const liveKit = lazyModule('LiveKit', () => import('@/platform/liveKit'));

/** Loads the LiveKit client with the first connection. `createRoom` replaces LiveKit's own rooms. */
export function createLiveKitLink(createRoom?: CreateLiveKitRoom): RemoteLink {
  let room: LiveKitRoom | null = null;
  let isJoined = false;
  let isLeft = false;
  const leave = (left: LiveKitRoom | null) => {
    if (room === left) room = null;
    left?.disconnect().catch(() => {
      // A room that can't be left doesn't exist any more.
    });
  };

  return {
    async connect(url, token, { state, video, hostLeft, data }) {
      let joined: LiveKitRoom | null = null;
      try {
        const { createLiveKitRoom, installLiveKitGlobals } = await liveKit.load();
        if (isLeft) throw new Error('The link was closed meanwhile');
        installLiveKitGlobals();
        joined = (createRoom ?? createLiveKitRoom)({
          trackSubscribed: (track, identity) => {
            if (track.kind === 'video' && identity === HOST_IDENTITY) video({ track, size: track.size });
          },
          trackUnsubscribed: ({ kind }, identity) => {
            if (kind === 'video' && identity === HOST_IDENTITY) video(null);
          },
          // Data without an identity comes from the room's server itself.
          dataReceived: (bytes, topic, identity = HOST_IDENTITY) => {
            if (identity === HOST_IDENTITY) data(bytes, topic);
          },
          participantDisconnected: (identity) => {
            if (identity === HOST_IDENTITY) hostLeft();
          },
          reconnecting: () => state('reconnecting'),
          reconnected: () => state('connected'),
          disconnected: () => state('disconnected'),
        });
        room = joined;
        await withDeadline(
          joined.connect(url, token),
          REMOTE_RTC_CONNECT_TIMEOUT_MS,
          'RemoteLink room.connect',
        );
        isJoined = true;
        state('connected');
      } catch (error) {
        leave(joined);
        state('disconnected');
        throw error;
      }
    },
    async send(bytes, topic) {
      // LiveKit's client would accept the packet before it has joined, and fail later in unexpected ways.
      if (!room || !isJoined) throw new Error('not connected');
      await withDeadline(
        room.publishData(bytes, topic, HOST_IDENTITY),
        REMOTE_RTC_SEND_TIMEOUT_MS,
        'RemoteLink publishData',
      );
    },
    disconnect() {
      isLeft = true;
      leave(room);
    },
  };
}

let factory: () => RemoteLink = createLiveKitLink;

export const createRemoteLink = (): RemoteLink => factory();

/** Replaces LiveKit with another transport. Returns the previous one. */
export function setRemoteLinkFactory(next: () => RemoteLink): () => RemoteLink {
  const previous = factory;
  factory = next;
  return previous;
}
