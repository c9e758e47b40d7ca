/** The newest words of a stream on one line, behind a blinking cursor. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import { LineEnd } from '@/components/ui/LineEnd';
import { useScreenCovered } from '@/hooks/useScreenActive';
import { useSessionLiveStream } from '@/sync/store/transcriptHooks';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { PREVIEW_TAIL_CHARS, tailLine } from './streamLines';

const BLINK_MS = 500;

/** For a stream with gaps, whose text can't be shown as a whole. */
export function LiveStreamLine({ sessionId }: { sessionId: string }) {
  const stream = useSessionLiveStream(sessionId, useScreenCovered());
  if (!stream) return null;
  const { text, thinking, active } = stream;
  const display = tailLine(text || thinking, PREVIEW_TAIL_CHARS);
  return display || active ? <SingleLineActivity display={display} isThinking={!text && !!thinking} /> : null;
}

export function SingleLineActivity({ display, isThinking }: { display: string; isThinking: boolean }) {
  const { colors } = useUnistyles().theme;
  const color = isThinking ? colors.textSecondary : colors.text;
  const words = display || (isThinking ? 'thinking…' : '…');
  return (
    <View
      aria-label={isThinking ? 'streaming thinking preview' : 'streaming text preview'}
      style={styles.row}
    >
      <StreamingCursor color={color} />
      <LineEnd style={[styles.words, { color }, isThinking && Typography.default('italic')]}>{words}</LineEnd>
    </View>
  );
}

function StreamingCursor({ color }: { color: string }) {
  const [isLit, setLit] = useState(true);
  useEffect(() => {
    const timer = setInterval(() => setLit((wasLit) => !wasLit), BLINK_MS);
    return () => clearInterval(timer);
  }, []);
  return <View style={[styles.cursor, { backgroundColor: isLit ? color : 'transparent' }]} />;
}

const styles = StyleSheet.create((theme) => ({
  row: {
    ...chatColumn,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  words: { ...ui.type.caption, flex: 1 },
  cursor: { width: 6, height: 12, borderRadius: ui.radius.control },
}));
