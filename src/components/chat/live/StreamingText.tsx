/** Markdown while it streams. It has the place and the look of the finished message. */
import { type ComponentProps, memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { TextIsFinal } from '@/components/generativeUi/textIsFinal';
import { blockColumn } from '@/components/markdown/blockColumn';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { conversationState } from '../conversationState';
import { MotionView } from '../MotionView';
import type { Motion } from '../motion';
import { withPlainReferences } from './streamedReferences';
import { followStream, growingParts, type StreamPart } from './streamParts';
import { asIfFinished } from './unfinishedMarkdown';

const UNFINISHED = { opacity: 0.35 };
const DIM: Motion = { from: UNFINISHED, to: UNFINISHED, durationMs: 0 };
const BRIGHTEN: Motion = { from: UNFINISHED, to: { opacity: 1 }, durationMs: 420 };

/** The handlers must keep their identity, or every part renders again. */
type PartContext = Pick<
  ComponentProps<typeof MarkdownView>,
  'sessionId' | 'onOptionPress' | 'onLocalFilePress'
> & {
  /** Returns what the finished message will show of a text, if that is not all of it. */
  shownOf?: (markdown: string) => string;
};

export function StreamingText({
  text,
  active = true,
  ...context
}: PartContext & { text: string; active?: boolean }) {
  const [partsOf] = useState(() => followParts(context.sessionId));
  const parts = partsOf(text);
  const growing = growingParts(parts);
  const shown = [...parts.settled, ...growing];
  const last = growing.at(-1);
  return (
    <TextIsFinal value={false}>
      <View style={styles.parts}>
        {shown.map((part) => (
          <StreamedPart
            key={part.line}
            {...context}
            markdown={active && part === last ? asIfFinished(part.text) : part.text}
            isDim={active && !!part.isNew}
            copy={copiesBefore(part, shown)}
          />
        ))}
      </View>
    </TextIsFinal>
  );
}

/** A paragraph is dim while it is being written. */
const StreamedPart = memo(function StreamedPart({
  isDim,
  markdown,
  shownOf,
  ...context
}: PartContext & { markdown: string; isDim?: boolean; copy: number }) {
  const shown = shownOf ? shownOf(markdown) : markdown;
  return (
    <MotionView motion={isDim ? DIM : BRIGHTEN}>
      <MarkdownView {...context} author="agent" markdown={withPlainReferences(shown)} />
    </MotionView>
  );
});

/** How many equal parts stand before this one. Only fenced blocks need it, to be told apart. */
function copiesBefore({ line, text }: StreamPart, parts: readonly StreamPart[]): number {
  if (!text.startsWith('```')) return 0;
  const own = text.trimEnd();
  return parts.filter((other) => other.line < line && other.text.trimEnd() === own).length;
}

function followParts(sessionId = '') {
  const state = conversationState(sessionId);
  let parts = state.streamParts;
  return (text: string) => {
    parts = followStream(text, parts);
    state.streamParts = parts;
    return parts;
  };
}

const styles = StyleSheet.create({ parts: blockColumn });
