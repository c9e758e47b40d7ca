/** When a transcript was last read, and whether that still holds. */

/** What a session's list row told when a load of its transcript began. */
export type ListWatermark = { updatedAt: number; seq: number; lastReplyTurnId: string | null };

export type FetchOutcome = {
  succeeded: boolean;
  relayError?: string | null;
  listWatermark?: ListWatermark | null;
};
