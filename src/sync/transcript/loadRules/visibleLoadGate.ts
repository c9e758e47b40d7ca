/**
 * Allows one load of a session's visible transcript at a time. Requests that it can't serve cause one more load after
 * it.
 */
import { type ListWatermark, listIsAheadOf } from './transcriptFreshness';

export type VisibleLoadWish = { force?: boolean; silent?: boolean; preserveViewport?: boolean };
export type VisibleLoadFollowUp = { force: true; silent: boolean; preserveViewport: boolean };

export type VisibleLoadInflight = {
  /** The state of the session's list row when the load began. */
  watermark: ListWatermark;
  followUp: VisibleLoadFollowUp | null;
};

export type VisibleLoadDecision = {
  action: 'start' | 'join' | 'queue-follow-up';
  /** The new state of the session's load. */
  inflight: VisibleLoadInflight;
};

/**
 * Pass no running load if it has lost its session (`TranscriptRequestScopes.ownsScope`): it will show nothing, so that
 * a request that joined it or waited for it would be lost.
 */
export function requestVisibleLoad(
  running: VisibleLoadInflight | null | undefined,
  watermark: ListWatermark,
  wish: VisibleLoadWish,
): VisibleLoadDecision {
  if (!running) return { action: 'start', inflight: { watermark, followUp: null } };
  if (!wish.force && !listIsAheadOf(watermark, running.watermark)) {
    return { action: 'join', inflight: running };
  }
  const { silent, preserveViewport } = running.followUp ?? { silent: true, preserveViewport: true };
  const followUp: VisibleLoadFollowUp = {
    force: true,
    silent: silent && wish.silent === true,
    preserveViewport: preserveViewport && wish.preserveViewport === true,
  };
  return { action: 'queue-follow-up', inflight: { ...running, followUp } };
}

/** What is to be loaded once the running load has ended. */
export function settleVisibleLoad({ followUp }: VisibleLoadInflight): VisibleLoadFollowUp | null {
  return followUp;
}
