/** Turns the records that a machine streams and never stores into changes of the session's live stream. */

import { elapsedSince } from '@/utils/clock';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { storage } from '../../store/storage';
import { liveSubscriptionStart } from '../loadRules/liveSubscription';
import type { RawRecord } from '../records/rawRecord';
import { executorNotice, retryNotice } from './liveNotices';
import type { LiveStreamEvent } from './liveStream';
import { admitTransientFrame, readTransientFrameId, type TransientFrameId } from './transientFrames';

type Data = Readonly<Record<string, unknown>>;

/** A message streams without such pauses: what comes after one begins a message. */
const PAUSE_MS = 3000;

const frameCursors = new Map<string, TransientFrameId>();
/** Sessions whose stream has started with a record without numbers: the first text after it lacks nothing. */
const unnumberedStarts = new Set<string>();
const interruptHandlers = new Map<string, () => void>();
let requestCatchUp: (sessionId: string) => void = () => {};

/** @param reload reads a session's stored transcript again: streamed records were missed */
export function setCanonicalCatchUp(reload: (sessionId: string) => void): void {
  requestCatchUp = reload;
}

/** Called when a session is deleted. */
export function forgetTransientFrames(sessionId: string): void {
  frameCursors.delete(sessionId);
  unnumberedStarts.delete(sessionId);
}

/**
 * The handler is called when the agent's spoken reply is interrupted. A session has one handler: a new one replaces the
 * last.
 */
export function registerLiveInterruptHandler(sessionId: string, handler: () => void): () => void {
  interruptHandlers.set(sessionId, handler);
  return () => {
    if (interruptHandlers.get(sessionId) === handler) interruptHandlers.delete(sessionId);
  };
}

/**
 * Returns false if the record arrived twice or too late, changes nothing, or was skipped.
 * @param options.skipDeltas the session's text comes from another source meanwhile
 */
export function applyTransientSessionRecord(
  sessionId: string,
  record: RawRecord | null,
  { skipDeltas = false }: { skipDeltas?: boolean } = {},
): boolean {
  const data = record && readAcpData(record);
  if (!data) return false;
  const frameId = readTransientFrameId(data);
  const frame = admitTransientFrame(frameCursors.get(sessionId) ?? null, frameId);
  if (!frame.admit) return false;
  if (frame.cursor) frameCursors.set(sessionId, frame.cursor);
  if (frame.catchUp) {
    frontendLog(`💬 transient gap on ${sessionId}; requesting canonical catch-up`, 'debug');
    requestCatchUp(sessionId);
  }

  if (data.type === 'live-interrupted') {
    interruptHandlers.get(sessionId)?.();
    return true;
  }
  const event = (skipDeltas ? null : streamedPiece(data)) ?? liveStreamEvent(data);
  if (event?.kind === 'stream-start' && !frameId) unnumberedStarts.add(sessionId);
  if (event?.kind === 'text-delta' && event.text) {
    const isFirst = unnumberedStarts.delete(sessionId);
    const isUnconnected = frame.verdict === 'init' || frame.verdict === 'gap';
    if (isUnconnected && !isFirst && hasJustJoined(sessionId)) event.followsGap = true;
  }
  if (event) storage.getState().applyLiveStream(sessionId, event);
  return event !== null;
}

/** Whether this device has heard of the session only for a moment, so that a message may have begun before. */
function hasJustJoined(sessionId: string): boolean {
  const { socketLastConnectedAt } = storage.getState();
  return elapsedSince(Math.max(liveSubscriptionStart(sessionId), socketLastConnectedAt ?? 0)) < PAUSE_MS;
}

/** Also reads records that fail the validation of stored ones, since each field has a default here. */
function readAcpData({ content, role }: RawRecord): Data | null {
  if (role !== 'agent' || content.type !== 'acp') return null;
  const { data } = content;
  if (data.type !== '__unknown__') return data;
  return isJsonObject(data.raw) ? data.raw : null;
}

/** The agent's reply and thinking as they grow. */
function streamedPiece(data: Data): LiveStreamEvent | null {
  const { messageId } = data;
  switch (data.type) {
    case 'stream-start':
    case 'stream-end':
      return { kind: data.type };
    case 'text-delta':
      return {
        kind: 'text-delta',
        text: textOf(data),
        ...(typeof messageId === 'string' && { messageId }),
      };
    case 'thinking-delta':
      return { kind: 'thinking-delta', text: textOf(data) };
    default:
      return null;
  }
}

function liveStreamEvent(data: Data): LiveStreamEvent | null {
  switch (data.type) {
    case 'agent_message_chunk':
      return { kind: 'text-delta', text: textOf(data) };
    case 'agent_message_done':
      return { kind: 'stream-end' };
    case 'live-user-transcript':
      return { kind: 'user-transcript', text: textOf(data) };
    case 'live-ended':
      return { kind: 'user-transcript-clear' };
    case 'retry':
      return { kind: 'retry-notice', notice: retryNotice(data) };
    case 'error':
      return typeof data.message === 'string'
        ? { kind: 'notice', notice: executorNotice(data.message, data.recoverable === true) }
        : null;
    default:
      return null;
  }
}

function textOf({ text }: Data): string {
  return typeof text === 'string' ? text : '';
}
