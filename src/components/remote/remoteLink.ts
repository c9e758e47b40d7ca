/** The connection to the room in which a computer shows its screen. */

import { withDeadline } from '@/net/abort';
import type { CreateLiveKitRoom, LiveKitRoom, LiveKitTrack } from '@/platform/liveKit';
import { lazyModule } from '@/utils/lazyModule';
import type { Size } from '@/utils/letterbox';

/** The controlled computer's name in the room. */
const HOST_IDENTITY = 'host';
const REMOTE_RTC_CONNECT_TIMEOUT_MS = 15_000;
const REMOTE_RTC_SEND_TIMEOUT_MS = 5_000;

export type LinkState = 'idle' | 'connecting' | 'connected' | 'reconnecting' | 'disconnected';

export type RemoteVideo = {
  track: LiveKitTrack;
  /** Of the computer's picture, in pixels; null while not known. */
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

/** The client of LiveKit loads with the first connection. Another kind of room may take the place of its own. */
export function createLiveKitLink(createRoom?: CreateLiveKitRoom): RemoteLink {
  let room: LiveKitRoom | null = null;
  let isJoined = false;
  let isLeft = false;
  const leave = (left: LiveKitRoom | null) => {
    if (room === left) room = null;
    left?.disconnect().catch(() => {
      // A room that can't be left any more is gone.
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
          // Without an identity, the room's server itself speaks.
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
      // LiveKit's client would take the packet before it has joined, and fail later in its own ways.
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

/** Lets another transport stand in for LiveKit. Gives the one that it replaces. */
export function setRemoteLinkFactory(next: () => RemoteLink): () => RemoteLink {
  const previous = factory;
  factory = next;
  return previous;
}
