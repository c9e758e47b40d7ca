/** Stands in for a LiveKit server: rooms in which a call comes up, and whose events the page of controls or a test raises. */
import type { LiveKitRoom, LiveKitRoomEvents } from '@/platform/liveKit';

const CONTACT = 'contact:practice';

export type PracticeRoom = LiveKitRoom & {
  events: LiveKitRoomEvents;
  /** How loud each side is, from 0 to 1. */
  levels: { contact: number; user: number };
  isMicOn: boolean;
  isOpen: boolean;
  /** The contact leaves, as after a goodbye. */
  leave(): void;
  /** The connection is lost for good. */
  drop(reason?: number): void;
};

/** A call connects, and opens its microphone, as soon as these allow. */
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
    /** The room of the call that was dialled last. */
    latest: () => latest,
  };
}
