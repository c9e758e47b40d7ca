/**
 * Streams words into a scroll view that follows its end like the chat's list, and measures in every frame how
 * far it lags behind. Only browsers follow the end this way: on phones the text streams, but nothing is
 * measured.
 */

import { useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlaceKeeper } from '@/components/chat/list/PlaceKeeper';
import { tailDistancePx } from '@/components/chat/scroll/tailMetrics';
import { useStickToBottom } from '@/components/chat/scroll/useStickToBottom';
import { Text } from '@/components/ui/Text';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import {
  appendStreamWord,
  measureStreamFrame,
  NO_METRICS,
  type StickStreamMetrics,
  type StreamParams,
  streamParams,
} from './fixtures/streamWords';

declare global {
  /** For scripts that control the page from outside. */
  var __stickStream: StickStreamMetrics | undefined;
}

export function StickStreamDev() {
  const { intervalMs, chunks } = streamParams(useLocalSearchParams<{ ms?: string; chunks?: string }>());
  const stick = useStickToBottom(true);
  const [element, setElement] = useState<HTMLElement | null>(null);
  const [paragraphs, setParagraphs] = useState(['']);

  // A ref callback with a new identity in each render would detach and attach the element each time.
  const attach = useCallback(
    (view: unknown) => {
      const scrolling = viewElement(view);
      stick.attach(scrolling);
      setElement(scrolling);
    },
    [stick],
  );

  useEffect(() => {
    globalThis.__stickStream = NO_METRICS;
    const stopWords = streamWords({ intervalMs, chunks }, (number) =>
      setParagraphs((current) => appendStreamWord(current, number)),
    );
    const stopMeasuring = element ? measureFrames(element) : undefined;
    return () => {
      stopWords();
      stopMeasuring?.();
    };
  }, [intervalMs, chunks, element]);

  return (
    <ScrollView
      ref={attach}
      testID="stick-stream-dev"
      style={styles.page}
      contentContainerStyle={styles.text}
      scrollEventThrottle={16}
      onScroll={() => stick.judgeScroll()}
    >
      <PlaceKeeper element={element} stick={stick}>
        {paragraphs.map((paragraph, index) => (
          <Text key={index} style={styles.paragraph}>
            {paragraph}
          </Text>
        ))}
      </PlaceKeeper>
    </ScrollView>
  );
}

function streamWords({ intervalMs, chunks }: StreamParams, write: (number: number) => void): () => void {
  let number = 0;
  const timer = setInterval(() => {
    number++;
    write(number);
    const done = number >= chunks;
    note((metrics) => ({ ...metrics, chunks: number, done }));
    if (done) clearInterval(timer);
  }, intervalMs);
  return () => clearInterval(timer);
}

/** Includes the frame that shows the last word. */
function measureFrames(element: HTMLElement): () => void {
  let frame = requestAnimationFrame(function measure() {
    note((metrics) => measureStreamFrame(metrics, tailDistancePx(element)));
    if (!globalThis.__stickStream?.done) frame = requestAnimationFrame(measure);
  });
  return () => cancelAnimationFrame(frame);
}

function note(change: (metrics: StickStreamMetrics) => StickStreamMetrics): void {
  globalThis.__stickStream = change(globalThis.__stickStream ?? NO_METRICS);
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  text: { gap: ui.space[2], padding: ui.space[4] },
  paragraph: { fontSize: 15, lineHeight: 22, color: theme.colors.text },
}));
