/** The numbers of streamed records: they show which records arrived twice or too late, and where some are missing. */

/** `epoch` grows when the machine restarts the session's stream, `seq` with every record. */
export type TransientFrameId = { epoch: number; seq: number };

/** Null for a record without usable numbers. */
export function readTransientFrameId(data: Readonly<Record<string, unknown>>): TransientFrameId | null {
  const { _epoch: epoch, _seq: seq } = data;
  return isCount(epoch) && isCount(seq) ? { epoch, seq } : null;
}

function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0;
}

export type TransientFrameVerdict = 'init' | 'accept' | 'gap' | 'drop-stale' | 'drop-epoch';

/** @param cursor the last admitted frame */
export function classifyTransientFrame(
  cursor: TransientFrameId | null,
  frameId: TransientFrameId | null,
): TransientFrameVerdict {
  if (!frameId) return 'accept';
  if (!cursor || frameId.epoch > cursor.epoch) return 'init';
  if (frameId.epoch < cursor.epoch) return 'drop-epoch';
  if (frameId.seq <= cursor.seq) return 'drop-stale';
  return frameId.seq === cursor.seq + 1 ? 'accept' : 'gap';
}

/** `catchUp`: records are missing, and only the stored transcript still has their content. */
export function admitTransientFrame(
  cursor: TransientFrameId | null,
  frameId: TransientFrameId | null,
): { admit: boolean; cursor: TransientFrameId | null; catchUp: boolean; verdict: TransientFrameVerdict } {
  const verdict = classifyTransientFrame(cursor, frameId);
  const admit = verdict !== 'drop-stale' && verdict !== 'drop-epoch';
  return { admit, cursor: (admit && frameId) || cursor, catchUp: verdict === 'gap', verdict };
}
