/**
 * A diagram. Its page is built once the source has stopped changing, and until it is drawn, the source itself shows.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { layout } from '@/components/ui/layout/ContentColumn';
import { onDemand } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { RecentMap } from '@/utils/RecentMap';

const MermaidFrame = onDemand(async () => (await import('./MermaidFrame')).MermaidFrame);

const REST_MS = 300;
const FIRST_HEIGHT = 200;
/** The heights of drawn diagrams by source, so that one that comes back into view has its height at once. */
const heights = new RecentMap<string, number>(100);

export function MermaidRenderer({ content }: { content: string }) {
  const source = useRested(content);
  const [height, setHeight] = useState(() => heights.get(content) ?? FIRST_HEIGHT);
  const [drawn, setDrawn] = useState<string | null>(null);

  const grow = (source: string, reported: number) => {
    const next = Math.max(height, reported);
    heights.set(source, next);
    setHeight(next);
    setDrawn(source);
  };

  return (
    <View testID="markdown-diagram" style={[styles.panel, { height }]}>
      {source !== null && <MermaidFrame source={source} onDrawn={(reported) => grow(source, reported)} />}
      {drawn !== content && (
        <View style={styles.cover}>
          <Text style={styles.source}>{content}</Text>
        </View>
      )}
    </View>
  );
}

/**
 * The last text that has not changed for `REST_MS`; null before the first. A diagram that was drawn before needs no
 * wait.
 */
function useRested(text: string): string | null {
  const [rested, setRested] = useState(() => (heights.peek(text) === undefined ? null : text));
  useEffect(() => {
    const timer = setTimeout(() => setRested(text), REST_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return rested;
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    // As wide as the message can be, even if its text is short.
    width: layout.maxWidth,
    maxWidth: '100%',
    marginVertical: ui.space[2],
    overflow: 'hidden',
    borderRadius: ui.space[2],
    backgroundColor: theme.colors.chat.panel,
  },
  cover: {
    position: 'absolute',
    inset: 0,
    padding: ui.space[4],
    backgroundColor: theme.colors.chat.panel,
  },
  source: { ...ui.type.code, ...Typography.mono(), color: theme.colors.textSecondary },
}));
