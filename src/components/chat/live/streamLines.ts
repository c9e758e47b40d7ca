/** Streamed text as the live row shows it: line by line, or only its newest words. */
import { LIVE_BUFFER_MAX_CHARS } from '@/sync/transcript/live/liveStream';

export const PREVIEW_TAIL_CHARS = 120;

/** How much of a text's start is searched for in the previous text. */
const PROBE_CHARS = 64;

export function tailLine(text: string | null | undefined, max: number): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trimStart();
  return line.length <= max ? line : `…${line.slice(-max)}`;
}

export type StreamLines = {
  text: string;
  /** The finished lines, each with its line break. */
  lines: readonly string[];
  /** The number of the first line of `lines` in the whole stream, since the store drops the start of a long one. */
  firstLine: number;
  /** The unfinished last line. */
  tail: string;
};

export const NO_STREAM_LINES: StreamLines = { text: '', lines: [], firstLine: 0, tail: '' };

/** Splits only what was added. `lines` keeps its identity while only the last line grows. */
export function splitStreamLines(text: string, previous: StreamLines = NO_STREAM_LINES): StreamLines {
  if (text.startsWith(previous.text)) {
    const { lines, tail } = split(previous.tail + text.slice(previous.text.length));
    return {
      ...previous,
      text,
      tail,
      lines: lines.length > 0 ? previous.lines.concat(lines) : previous.lines,
    };
  }
  const dropped = previous.text.slice(0, droppedChars(previous.text, text));
  return { text, ...split(text), firstLine: previous.firstLine + split(dropped).lines.length };
}

function split(text: string): { lines: string[]; tail: string } {
  const end = text.lastIndexOf('\n') + 1;
  return { lines: text.slice(0, end).match(/[^\n]*\n/g) ?? [], tail: text.slice(end) };
}

/** How much of the previous text's start was dropped; all of it if this is another text. */
function droppedChars(before: string, text: string): number {
  if (text.length < LIVE_BUFFER_MAX_CHARS) return before.length;
  const probe = text.slice(0, PROBE_CHARS);
  for (let at = before.indexOf(probe); at >= 0; at = before.indexOf(probe, at + 1)) {
    if (text.startsWith(before.slice(at))) return at;
  }
  return before.length;
}
