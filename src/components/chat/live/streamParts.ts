/** Splits streamed markdown into parts that render separately, so that a finished part never renders again. */
import { partStarts } from '@/components/markdown/parseMarkdown';
import { referencedNames, withoutDefinitions } from './streamedReferences';
import { NO_STREAM_LINES, type StreamLines, splitStreamLines } from './streamLines';

export type StreamPart = {
  /** The number of the part's first line in the whole stream. */
  line: number;
  text: string;
  /** The part's first line is still being written. */
  isNew?: boolean;
};

export type StreamParts = {
  stream: StreamLines;
  /** The parts that further lines can't change. The array keeps its identity while only the rest grows. */
  settled: readonly StreamPart[];
  /** The finished lines after the settled parts. */
  open: readonly string[];
  openFrom: number;
  /** What the links refer to, in all finished lines. */
  linkNames: ReadonlySet<string>;
};

export const NO_STREAM_PARTS: StreamParts = {
  stream: NO_STREAM_LINES,
  settled: [],
  open: [],
  openFrom: 0,
  linkNames: new Set(),
};

export function followStream(text: string, previous: StreamParts = NO_STREAM_PARTS): StreamParts {
  const stream = splitStreamLines(text, previous.stream);
  if (stream.lines === previous.stream.lines) return { ...previous, stream };
  const { lines, firstLine } = stream;
  const known = previous.openFrom + previous.open.length;
  // Lines that the store has dropped stay for as long as the rest of their part is there.
  const isAnother = known <= firstLine;
  const added = isAnother ? lines : lines.slice(known - firstLine);
  const open = isAnother ? lines : previous.open.concat(added);
  const openFrom = isAnother ? firstLine : previous.openFrom;
  const linkNames = withNames(isAnother ? NO_STREAM_PARTS.linkNames : previous.linkNames, added);

  const starts = partStarts(open);
  const last = starts.pop() ?? 0;
  const finished = starts
    .map((start, index) => ({
      line: openFrom + start,
      text: withoutDefinitions(joinLines(open.slice(start, starts[index + 1] ?? last)), linkNames, false),
    }))
    .filter(hasText);
  const settled = previous.settled.concat(finished);
  return {
    stream,
    settled:
      firstLine > previous.stream.firstLine ? withoutDropped(settled, firstLine, openFrom + last) : settled,
    open: open.slice(last),
    openFrom: openFrom + last,
    linkNames,
  };
}

/** What is still growing: the last part, and the one that the unfinished line begins. */
export function growingParts({ stream: { tail }, open, openFrom, linkNames }: StreamParts): StreamPart[] {
  const lines = tail ? [...open, tail] : open;
  const starts = partStarts(lines);
  const parts = starts.map((start, index) => {
    const end = starts[index + 1];
    const own = lines.slice(start, end);
    const endsInTail = end === undefined && tail !== '';
    return {
      line: openFrom + start,
      text: withoutDefinitions(endsInTail ? own.join('') : joinLines(own), linkNames, endsInTail),
      isNew: endsInTail && own.length === 1,
    };
  });
  return parts.filter(hasText);
}

function hasText({ text }: StreamPart): boolean {
  return text.trim() !== '';
}

function withNames(known: ReadonlySet<string>, lines: readonly string[]): ReadonlySet<string> {
  const names = lines.flatMap(referencedNames);
  return names.length > 0 ? new Set([...known, ...names]) : known;
}

function joinLines(lines: readonly string[]): string {
  return `${lines.join('').trimEnd()}\n`;
}

function withoutDropped(parts: readonly StreamPart[], firstLine: number, end: number): StreamPart[] {
  return parts.filter((_, index) => (parts[index + 1]?.line ?? end) > firstLine);
}
