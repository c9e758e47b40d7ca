/** Scrolls a block that is wider than its message. The offset stays when the finished message replaces the stream. */

import { useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';
import { useLatest } from '@/loading/useLatest';
import { createHandover } from '@/utils/handover';

type SidewaysScrollProps = Omit<ScrollViewProps, 'onScroll'> & {
  /** Identifies the block, whichever view renders it. */
  content: string;
  onOffset?: (offset: number) => void;
};

const offsets = createHandover<number>();

export function SidewaysScroll({ content, onOffset, ...props }: SidewaysScrollProps) {
  const view = useRef<ScrollView>(null);
  const offset = useRef(0);
  const latest = useLatest(content);
  const widths = useRef({ content: 0, frame: 0 });
  const [overflows, setOverflows] = useState(false);
  const measured = (measure: Partial<typeof widths.current>) => {
    Object.assign(widths.current, measure);
    setOverflows(widths.current.content > widths.current.frame + 1);
  };
  useLayoutEffect(() => {
    const previous = offsets.take(latest.current);
    if (previous) view.current?.scrollTo({ x: previous, animated: false });
    return () => {
      if (offset.current > 0) offsets.leave(latest.current, offset.current);
    };
  }, [latest]);
  return (
    <ScrollView
      {...props}
      ref={view}
      // The keyboard scrolls what has the focus. A block that fits isn't worth a stop.
      tabIndex={overflows ? 0 : undefined}
      onContentSizeChange={(content) => measured({ content })}
      onLayout={({ nativeEvent }) => measured({ frame: nativeEvent.layout.width })}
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
