/** Streamed text as the live row shows it: line by line, or only its newest words. */
import { LIVE_BUFFER_MAX_CHARS } from '@/sync/transcript/live/liveStream';

export const PREVIEW_TAIL_CHARS = 120;

/** Enough of a text's start to find it again in the text before. */
const PROBE_CHARS = 64;

export function tailLine(text: string | null | undefined, max: number): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trimStart();
  return line.length <= max ? line : `…${line.slice(-max)}`;
}

export type StreamLines = {
  text: string;
  /** The finished lines, each with its line break. */
  lines: readonly string[];
  /** The number of the first of them in the whole stream: the store drops the start of a long one. */
  firstLine: number;
  /** The unfinished last line. */
  tail: string;
};

export const NO_STREAM_LINES: StreamLines = { text: '', lines: [], firstLine: 0, tail: '' };

/** Only what was added is split, and `lines` stays the same list while only the last line grows. */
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

/** All of them when the text is another one. */
function droppedChars(before: string, text: string): number {
  if (text.length < LIVE_BUFFER_MAX_CHARS) return before.length;
  const probe = text.slice(0, PROBE_CHARS);
  for (let at = before.indexOf(probe); at >= 0; at = before.indexOf(probe, at + 1)) {
    if (text.startsWith(before.slice(at))) return at;
  }
  return before.length;
}
