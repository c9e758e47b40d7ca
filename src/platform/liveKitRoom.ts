/** The room client that all platforms share. Other modules reach it through `platform/liveKit`. */
import {
  LogLevel,
  type RemoteTrack,
  type RemoteTrackPublication,
  Room,
  RoomEvent,
  setLogLevel,
  Track,
} from 'livekit-client';

// It warns of each connection that closes, which the app itself handles.
setLogLevel(LogLevel.error);

export type LiveKitTrack = {
  kind: 'audio' | 'video';
  /** In pixels, as its sender published it; null while not known. */
  size: { width: number; height: number } | null;
  /** What a view draws. */
  stream: MediaStream | undefined;
  /** Plays a track of sound until the returned function is called. Phones play it by themselves. */
  play(): () => void;
};

/** The identities are those of remote participants. */
export type LiveKitRoomEvents = {
  trackSubscribed?(track: LiveKitTrack, identity: string): void;
  trackUnsubscribed?(track: LiveKitTrack, identity: string): void;
  participantDisconnected?(identity: string): void;
  /** Without an identity, the server itself sent the packet. */
  dataReceived?(bytes: Uint8Array, topic: string | undefined, identity: string | undefined): void;
  /** The connection is lost, and the client restores it by itself. */
  reconnecting?(): void;
  reconnected?(): void;
  /** Only after a successful `connect`. The number is LiveKit's reason. */
  disconnected?(reason: number | undefined): void;
};

export type LiveKitParticipant = {
  readonly identity: string;
  /** From 0 to 1. */
  readonly audioLevel: number;
};

export type LiveKitRoom = {
  connect(url: string, token: string): Promise<void>;
  disconnect(): Promise<void>;
  setMicrophoneEnabled(isOn: boolean): Promise<void>;
  localAudioLevel(): number;
  remoteParticipants(): readonly LiveKitParticipant[];
  /** One reliable packet for the participant with this identity. */
  publishData(bytes: Uint8Array, topic: string, identity: string): Promise<void>;
};

export type CreateLiveKitRoom = (events: LiveKitRoomEvents) => LiveKitRoom;

export function createRoom(events: LiveKitRoomEvents, play: (media: RemoteTrack) => () => void): LiveKitRoom {
  const room = new Room({ adaptiveStream: false, dynacast: false });
  // The client also reports a failed attempt to connect as a disconnection.
  let hasConnected = false;

  const trackOf = (media: RemoteTrack, { dimensions }: RemoteTrackPublication): LiveKitTrack => ({
    kind: media.kind === Track.Kind.Video ? 'video' : 'audio',
    size: dimensions?.width && dimensions.height ? dimensions : null,
    stream: media.mediaStream,
    play: () => play(media),
  });

  room
    .on(RoomEvent.TrackSubscribed, (media, publication, { identity }) =>
      events.trackSubscribed?.(trackOf(media, publication), identity),
    )
    .on(RoomEvent.TrackUnsubscribed, (media, publication, { identity }) =>
      events.trackUnsubscribed?.(trackOf(media, publication), identity),
    )
    .on(RoomEvent.ParticipantDisconnected, ({ identity }) => events.participantDisconnected?.(identity))
    .on(RoomEvent.DataReceived, (bytes, sender, _kind, topic) =>
      events.dataReceived?.(bytes, topic, sender?.identity),
    )
    .on(RoomEvent.Reconnecting, () => events.reconnecting?.())
    .on(RoomEvent.Reconnected, () => events.reconnected?.())
    .on(RoomEvent.Disconnected, (reason) => {
      if (hasConnected) events.disconnected?.(reason);
    });

  return {
    async connect(url, token) {
      await room.connect(url, token);
      hasConnected = true;
    },
    disconnect: () => room.disconnect(),
    async setMicrophoneEnabled(isOn) {
      await room.localParticipant.setMicrophoneEnabled(isOn);
    },
    localAudioLevel: () => room.localParticipant.audioLevel,
    remoteParticipants: () => [...room.remoteParticipants.values()],
    publishData: (bytes, topic, identity) =>
      // The client's types ask for bytes that no other thread shares.
      room.localParticipant.publishData(new Uint8Array(bytes), {
        reliable: true,
        topic,
        destinationIdentities: [identity],
      }),
  };
}
