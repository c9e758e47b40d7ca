/** Simulates a LiveKit server with rooms in which calls connect. The controls page and tests trigger their events. */
import type { LiveKitRoom, LiveKitRoomEvents } from '@/platform/liveKit';

const CONTACT = 'contact:practice';

export type PracticeRoom = LiveKitRoom & {
  events: LiveKitRoomEvents;
  /** The volume of each side, from 0 to 1. */
  levels: { contact: number; user: number };
  isMicOn: boolean;
  isOpen: boolean;
  /** The contact leaves the call, as after saying goodbye. */
  leave(): void;
  /** The connection is lost and doesn't return. */
  drop(reason?: number): void;
};

/** These promises determine when a call connects, and when it opens its microphone. */
export function createPracticeRooms({
  connect = async () => {},
  openMic = async () => {},
}: {
  connect?: (url: string, token: string) => Promise<void>;
  openMic?: () => Promise<void>;
} = {}) {
  let latest: PracticeRoom | null = null;

  const create = (events: LiveKitRoomEvents): LiveKitRoom => {
    let isLeft = false;
    const room: PracticeRoom = {
      events,
      levels: { contact: 0, user: 0 },
      isMicOn: false,
      isOpen: false,
      async connect(url, token) {
        await connect(url, token);
        if (isLeft) throw new Error('The room was left meanwhile');
        room.isOpen = true;
      },
      async disconnect() {
        isLeft = true;
        room.isOpen = false;
      },
      async setMicrophoneEnabled(isOn) {
        if (isOn) await openMic();
        room.isMicOn = isOn;
      },
      localAudioLevel: () => (room.isMicOn ? room.levels.user : 0),
      remoteParticipants: () => [{ identity: CONTACT, audioLevel: room.levels.contact }],
      publishData: async () => {},
      leave: () => events.participantDisconnected?.(CONTACT),
      drop(reason) {
        room.isOpen = false;
        events.disconnected?.(reason);
      },
    };
    latest = room;
    return room;
  };

  return {
    create,
    /** Returns the room of the latest call. */
    latest: () => latest,
  };
}
