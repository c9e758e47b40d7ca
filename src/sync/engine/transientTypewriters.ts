/**
 * Shows the replies that the local daemon streams at an even pace. Their pieces come in bursts: a short one is shown as it
 * is, a longer one goes through a typewriter.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { isActiveLocalChannelSession } from '../outbox/localChannelSend';
import { storage } from '../store/storage';
import {
  LiveTypewriter,
  registerLiveTypewriter,
  splitTypewriterHead,
  TYPEWRITER_FRAME_MS,
} from '../transcript/live/liveTypewriter';
import { applyTransientSessionRecord } from '../transcript/live/transientRecords';
import type { RawAcpItem } from '../transcript/records/rawAcp';
import type { RawRecord } from '../transcript/records/rawRecord';

/** A piece of up to this length needs no typewriter. */
const SHORT_PIECE_CHARS = 6;

type TypewriterEntry = {
  /** The live message to which the text belongs. */
  messageId: string | undefined;
  /** The record whose text went into the typewriter last. */
  recordTemplate: RawRecord;
  tw: LiveTypewriter;
};

export type TransientRecordPorts = {
  /** False when the record is a repeated, outdated or empty one. */
  applyTransientSessionRecord: typeof applyTransientSessionRecord;
  /** The session's live text comes from a send that runs here. */
  isActiveLocalChannelSession(sessionId: string): boolean;
};

export class TransientTypewriters {
  private readonly entries = new Map<string, TypewriterEntry>();
  private isDisposed = false;

  constructor(
    private readonly ports: TransientRecordPorts = {
      applyTransientSessionRecord,
      isActiveLocalChannelSession,
    },
    private readonly clock: Clock = systemClock,
  ) {}

  handleTransientRecord(sessionId: string, record: RawRecord | null): void {
    const skipDeltas = this.ports.isActiveLocalChannelSession(sessionId);
    const data = record && readTransientAcpRecord(record);
    if (skipDeltas || !data) {
      if (skipDeltas) this.clearTransientTypewriter(sessionId);
      this.ports.applyTransientSessionRecord(sessionId, record, { skipDeltas });
      return;
    }
    switch (data.type) {
      case 'text-delta':
        this.typeText(sessionId, record, data);
        return;
      case 'stream-start':
        this.clearTransientTypewriter(sessionId);
        break;
      case 'thinking-delta':
      case 'live-user-transcript':
        break;
      default:
        this.flushTransientTypewriter(sessionId);
    }
    this.apply(sessionId, record);
  }

  /** Drops the text that is still to be typed. */
  clearTransientTypewriter(sessionId: string): void {
    this.entries.get(sessionId)?.tw.clear();
  }

  /** Types the rest of the text at once. */
  flushTransientTypewriter(sessionId: string): void {
    this.entries.get(sessionId)?.tw.flush();
  }

  dispose(): void {
    this.isDisposed = true;
    for (const sessionId of [...this.entries.keys()]) this.clearTransientTypewriter(sessionId);
  }

  private typeText(sessionId: string, record: RawRecord, data: TextDelta): void {
    const messageId = typeof data.messageId === 'string' ? data.messageId : undefined;
    const earlier = this.entries.get(sessionId)?.messageId;
    if (earlier && messageId && earlier !== messageId) this.flushTransientTypewriter(sessionId);

    const running = this.entries.get(sessionId);
    if (running) {
      // The frame's number is checked when the record arrives, since the typed pieces have none.
      const isNumbered = data._seq !== undefined || data.seq !== undefined;
      const check = cloneRawRecordWithChunk(record, '', messageId ?? running.messageId, true);
      if (isNumbered && !this.apply(sessionId, check)) return;
      running.messageId = messageId ?? running.messageId;
      running.recordTemplate = record;
      running.tw.push(data.text, TYPEWRITER_FRAME_MS);
      return;
    }
    if (data.text.length <= SHORT_PIECE_CHARS) {
      this.apply(sessionId, record);
      return;
    }
    const { head, tail } = splitTypewriterHead(data.text);
    const isAdmitted = this.apply(sessionId, cloneRawRecordWithChunk(record, head, undefined, true));
    if (isAdmitted && tail) {
      this.openTransientTypewriter(sessionId, messageId, record).tw.push(tail, TYPEWRITER_FRAME_MS);
    }
  }

  private openTransientTypewriter(
    sessionId: string,
    messageId: string | undefined,
    recordTemplate: RawRecord,
  ): TypewriterEntry {
    const { getLiveStreamGeneration } = storage.getState();
    const generation = getLiveStreamGeneration(sessionId);
    const tw = new LiveTypewriter(
      {
        emit: (chunk) =>
          this.apply(sessionId, cloneRawRecordWithChunk(entry.recordTemplate, chunk, entry.messageId, false)),
        // The transcript's own text has replaced the live one, or another source continues it.
        isStale: () =>
          this.isDisposed ||
          this.ports.isActiveLocalChannelSession(sessionId) ||
          getLiveStreamGeneration(sessionId) !== generation,
        onIdle: () => {
          if (this.entries.get(sessionId) === entry) this.entries.delete(sessionId);
          unregister();
        },
      },
      this.clock,
    );
    const entry: TypewriterEntry = { messageId, recordTemplate, tw };
    const unregister = registerLiveTypewriter(sessionId, tw);
    this.entries.set(sessionId, entry);
    return entry;
  }

  private apply(sessionId: string, record: RawRecord): boolean {
    return this.ports.applyTransientSessionRecord(sessionId, record, { skipDeltas: false });
  }
}

type TextDelta = Extract<RawAcpItem, { type: 'text-delta' }>;

export function readTransientAcpRecord({ role, content }: RawRecord): RawAcpItem | null {
  return role === 'agent' && content.type === 'acp' ? content.data : null;
}

/** The record with another text. Without its frame numbers it is always accepted, and doesn't count as a frame. */
export function cloneRawRecordWithChunk(
  record: RawRecord,
  text: string,
  messageId: string | undefined,
  keepFrameIds: boolean,
): RawRecord {
  if (record.role !== 'agent' || record.content.type !== 'acp') return record;
  const { data } = record.content;
  if (data.type !== 'text-delta') return record;
  const { _seq, seq, _epoch, epoch, ...unnumbered } = data;
  const copy = { ...(keepFrameIds ? data : unnumbered), text, ...(messageId && { messageId }) };
  return { ...record, content: { ...record.content, data: copy } };
}
