/** Holds a block that is wider than its message. It stays scrolled when the finished message takes the stream's place. */
import { useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';
import { createHandover } from '@/utils/handover';

type SidewaysScrollProps = Omit<ScrollViewProps, 'onScroll'> & {
  /** What tells the block from others, whichever view draws it. */
  content: string;
  onOffset?: (offset: number) => void;
};

const offsets = createHandover<number>();

export function SidewaysScroll({ content, onOffset, ...props }: SidewaysScrollProps) {
  const view = useRef<ScrollView>(null);
  const offset = useRef(0);
  const latest = useRef(content);
  const [contentWidth, setContentWidth] = useState(0);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    latest.current = content;
  });
  useLayoutEffect(() => {
    const held = offsets.take(latest.current);
    if (held) view.current?.scrollTo({ x: held, animated: false });
    return () => {
      if (offset.current > 0) offsets.leave(latest.current, offset.current);
    };
  }, []);
  return (
    <ScrollView
      {...props}
      ref={view}
      // The keyboard scrolls what has the focus. A block that fits isn't worth a stop.
      tabIndex={contentWidth > width + 1 ? 0 : undefined}
      onContentSizeChange={setContentWidth}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      horizontal
      nestedScrollEnabled
      scrollEventThrottle={32}
      onScroll={({ nativeEvent }) => {
        offset.current = nativeEvent.contentOffset.x;
        onOffset?.(offset.current);
      }}
    />
  );
}
