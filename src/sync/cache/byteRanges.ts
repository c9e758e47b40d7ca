/** Byte ranges of files that are downloaded in pieces, and the check of each answer to a Range request. */

/** The first and the last byte. */
export type ByteRange = readonly [start: number, end: number];

export type RangeRequest =
  { kind: 'none' } | { kind: 'unsatisfiable' } | { kind: 'range'; start: number; end: number };

/** Sorted, without empty ranges, and with those joined that overlap or touch. */
export function mergeRanges(ranges: readonly ByteRange[]): ByteRange[] {
  const merged: ByteRange[] = [];
  const sorted = ranges.filter(([start, end]) => start <= end).sort(([a], [b]) => a - b);
  for (const [start, end] of sorted) {
    const last = merged.at(-1);
    if (last && start <= last[1] + 1) merged[merged.length - 1] = [last[0], Math.max(last[1], end)];
    else merged.push([start, end]);
  }
  return merged;
}

/** The parts of a file that the ranges leave out. */
export function holes(size: number, ranges: readonly ByteRange[]): ByteRange[] {
  const gaps: ByteRange[] = [];
  let position = 0;
  for (const [start, end] of mergeRanges(ranges)) {
    if (position >= size) break;
    if (start > position) gaps.push([position, Math.min(start, size) - 1]);
    position = Math.max(position, end + 1);
  }
  if (position < size) gaps.push([position, size - 1]);
  return gaps;
}

/** The indices of the chunks that contain the bytes from start to end. */
export function chunkIndices(start: number, end: number, chunk: number): number[] {
  if (end < start) return [];
  const first = Math.floor(start / chunk);
  return Array.from({ length: Math.floor(end / chunk) - first + 1 }, (_, offset) => first + offset);
}

export function chunkRangeAt(index: number, size: number, chunk: number): ByteRange {
  return [index * chunk, Math.min((index + 1) * chunk, size) - 1];
}

/** Cuts a range into consecutive pieces of at most `chunk` bytes. */
export function chunkRange([start, end]: ByteRange, chunk: number): ByteRange[] {
  const pieces: ByteRange[] = [];
  for (let from = start; from <= end; from += chunk) pieces.push([from, Math.min(from + chunk - 1, end)]);
  return pieces;
}

/** Expects merged ranges. */
export function containsPoint(ranges: readonly ByteRange[], point: number): boolean {
  for (const [start, end] of ranges) {
    if (start > point) return false;
    if (point <= end) return true;
  }
  return false;
}

export function nextChunk(start: number, size: number, chunk: number): { start: number; end: number } | null {
  return start < size ? { start, end: Math.min(start + chunk, size) - 1 } : null;
}

/** Reads the Range header of a request for a file of this size; of several ranges only the first counts. */
export function parseRangeHeader(header: string | null | undefined, size: number): RangeRequest {
  if (!header) return { kind: 'none' };
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)(?:,|$)/.exec(header.trim()) ?? [];
  const last = size - 1;
  // Without a start, the number counts from the file's end.
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), last) : last;
  const isSatisfiable = (from || to) && start <= last && start <= end;
  return isSatisfiable ? { kind: 'range', start, end } : { kind: 'unsatisfiable' };
}

export type RangeAnswer = {
  status: number;
  contentRange: string | null | undefined;
  bodyLength: number;
  requestStart: number;
  requestEnd: number;
  totalSize: number;
};

export type RangeVerdict = { ok: true; range: ByteRange } | { ok: false; reason: string };

/** Bytes are written into a file only when the answer proves where they belong. */
export function validateRangeBody(answer: RangeAnswer): RangeVerdict {
  const { status, contentRange, bodyLength, requestStart, requestEnd, totalSize } = answer;
  if (!Number.isFinite(totalSize) || totalSize <= 0) return refuse(`invalid totalSize ${totalSize}`);
  if (!Number.isFinite(bodyLength) || bodyLength < 0) return refuse(`invalid bodyLength ${bodyLength}`);

  if (status === 200) {
    if (requestStart !== 0 || requestEnd !== totalSize - 1) {
      return refuse(
        `200 to a partial Range request (${requestStart}-${requestEnd}); refusing to guess which bytes`,
      );
    }
    if (bodyLength !== totalSize)
      return refuse(`200 whole-file body length ${bodyLength} != size ${totalSize}`);
    return { ok: true, range: [0, totalSize - 1] };
  }
  if (status !== 206) return refuse(`unexpected status ${status}`);

  const parts = /^bytes\s+(\d+)-(\d+)\/(\d+|\*)$/i.exec(contentRange?.trim() ?? '');
  if (!parts) return refuse(`missing or malformed Content-Range: ${contentRange ?? null}`);
  if (parts[3] === '*') return refuse('relay reported an unknown total (bytes s-e/*)');
  const [start = 0, end = 0, total = 0] = parts.slice(1).map(Number);
  if (total !== totalSize)
    return refuse(`Content-Range total ${total} disagrees with stat size ${totalSize}`);
  if (start !== requestStart || end !== requestEnd) {
    return refuse(`Content-Range ${start}-${end} does not match requested ${requestStart}-${requestEnd}`);
  }
  if (start > end || end >= totalSize) {
    return refuse(`Content-Range ${start}-${end} out of bounds for size ${totalSize}`);
  }
  const declared = end - start + 1;
  if (bodyLength !== declared) return refuse(`body length ${bodyLength} != declared ${declared}`);
  return { ok: true, range: [start, end] };
}

function refuse(reason: string): RangeVerdict {
  return { ok: false, reason };
}
