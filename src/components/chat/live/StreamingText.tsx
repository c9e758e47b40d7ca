/** Markdown while it streams: each line is a document of its own, so that a finished one is never drawn again. */
import { type ComponentProps, memo, useState } from 'react';
import { View } from 'react-native';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { ui } from '@/theme/sizeTokens';
import { MotionView } from '../MotionView';
import type { Motion } from '../motion';
import { NO_STREAM_LINES, splitStreamLines } from './streamLines';

const UNFINISHED = { opacity: 0.35 };
/** As between the blocks of the finished message, which then takes the stream's place without a jump. */
const PARAGRAPH_GAP = { height: ui.space[3] };
const BRIGHTEN: Motion = { from: UNFINISHED, to: { opacity: 1 }, durationMs: 420 };

/** The handlers must keep their identity, or every line is drawn again. */
type LineContext = Pick<
  ComponentProps<typeof MarkdownView>,
  'sessionId' | 'onOptionPress' | 'onLocalFilePress'
>;

export function StreamingText({
  text,
  active = true,
  ...context
}: LineContext & { text: string; active?: boolean }) {
  const [linesOf] = useState(followLines);
  const { lines, firstLine, tail } = linesOf(text);
  return (
    <View>
      <SettledLines {...context} lines={lines} firstLine={firstLine} />
      {!!tail && (
        <View style={active && UNFINISHED}>
          <MarkdownView {...context} markdown={tail} />
        </View>
      )}
    </View>
  );
}

const SettledLines = memo(function SettledLines({
  lines,
  firstLine,
  ...context
}: LineContext & { lines: readonly string[]; firstLine: number }) {
  return lines.map((line, index) => <SettledLine key={firstLine + index} {...context} markdown={line} />);
});

export const SettledLine = memo(function SettledLine(line: LineContext & { markdown: string }) {
  if (!line.markdown.trim()) return <View style={PARAGRAPH_GAP} />;
  return (
    <MotionView motion={BRIGHTEN}>
      <MarkdownView {...line} />
    </MotionView>
  );
});

function followLines() {
  let held = NO_STREAM_LINES;
  return (text: string) => {
    held = splitStreamLines(text, held);
    return held;
  };
}
