import { Chance } from './chance';
import { type RowMaker, SCENES } from './readyScenes';
import type { TranscriptRow } from './rows';
import type { ReadyRows } from './transcript';

const ROW_SPACING_MS = 45_000;
const ROW_JITTER_MS = 30_000;

/**
 * A long conversation that needs no storage: the same session id and count always give the same texts, and each row is
 * computed when it is read. The last row has the time `endsAt`.
 */
export function readyConversation(sessionId: string, count: number, endsAt: number): ReadyRows {
  const starts = sceneStarts(sessionId, count);

  const row = (index: number): TranscriptRow => {
    const number = sceneAt(starts, index);
    const pass = { id: `${sessionId}-scene-${number}`, chance: new Chance(`${sessionId}/${number}`) };
    const make = scene(sessionId, number)[index - (starts[number] ?? 0)];
    if (!make) throw new RangeError(`${sessionId} has no row ${index}`);
    const id = `${sessionId}-${index + 1}`;
    const createdAt =
      endsAt - (count - index) * ROW_SPACING_MS + new Chance(id).number('jitter', ROW_JITTER_MS);
    return { id, seq: index + 1, createdAt, ...make(pass, id) };
  };

  return {
    count,
    row,
    indexOf(id) {
      const position = id.startsWith(`${sessionId}-`) ? id.slice(sessionId.length + 1) : '';
      const index = /^[1-9]\d*$/.test(position) ? Number(position) - 1 : -1;
      return index < count ? index : -1;
    },
  };
}

const scene = (sessionId: string, number: number): RowMaker[] =>
  new Chance(`${sessionId}/scenes`).pick(String(number), SCENES);

/** The index at which each scene begins. */
function sceneStarts(sessionId: string, count: number): number[] {
  const starts: number[] = [];
  for (let start = 0; start < count; start += scene(sessionId, starts.length - 1).length) starts.push(start);
  return starts;
}

/** The last scene that begins at or before an index. */
function sceneAt(starts: number[], index: number): number {
  let low = 0;
  let high = starts.length - 1;
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    if ((starts[middle] ?? 0) <= index) low = middle;
    else high = middle - 1;
  }
  return low;
}
