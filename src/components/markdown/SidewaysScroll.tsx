/** Scrolls a block that is wider than its message. The offset stays when the finished message replaces the stream. */

import { useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GradientFill } from '@/components/ui/GradientFill';
import { useLatest } from '@/loading/useLatest';
import { ui } from '@/theme/sizeTokens';
import { createHandover } from '@/utils/handover';

type SidewaysScrollProps = Omit<ScrollViewProps, 'onScroll'> & {
  /** Identifies the block, whichever view renders it. */
  content: string;
  onOffset?: (offset: number) => void;
  /** Shades the right edge while there is more beyond it. */
  hasEdge?: boolean;
};

/**
 * Sits outside the component, so that an offset left by a view that unmounts is still there for
 * the view that replaces it.
 */
const offsets = createHandover<number>();

export function SidewaysScroll({ content, onOffset, hasEdge, ...props }: SidewaysScrollProps) {
  const view = useRef<ScrollView>(null);
  // A ref rather than state: scrolling alone renders nothing, only a change of `goesOn` does.
  const offset = useRef(0);
  const latest = useLatest(content);
  const widths = useRef({ content: 0, frame: 0 });
  const [overflows, setOverflows] = useState(false);
  const [goesOn, setGoesOn] = useState(false);
  const judgeEdge = () => {
    const { content, frame } = widths.current;
    // One pixel of slack absorbs rounded measurements. With content 500 and frame 300, the shade
    // shows at offset 198 (302 > 301) and is gone at 199.
    setGoesOn(!!hasEdge && content - offset.current > frame + 1);
  };
  // The two widths come from separate callbacks, so each is merged into the ref before judging.
  // Until the frame is known it counts as 0.
  const measured = (measure: Partial<typeof widths.current>) => {
    Object.assign(widths.current, measure);
    setOverflows(widths.current.content > widths.current.frame + 1);
    judgeEdge();
  };
  // React runs the cleanup of a removed view before the layout effects of one mounted in the same
  // commit, so `leave` precedes `take`. Reading `latest.current` in the cleanup files the offset
  // under the content held at that moment, not the one at mount.
  useLayoutEffect(() => {
    const previous = offsets.take(latest.current);
    if (previous) view.current?.scrollTo({ x: previous, animated: false });
    return () => {
      if (offset.current > 0) offsets.leave(latest.current, offset.current);
    };
  }, [latest]);
  const scroller = (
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
        judgeEdge();
        onOffset?.(offset.current);
      }}
    />
  );
  // Toggling `hasEdge` changes the root element, which mounts a new ScrollView.
  if (!hasEdge) return scroller;
  return (
    <View>
      {scroller}
      {goesOn && <ShadedEdge />}
    </View>
  );
}

function ShadedEdge() {
  const { text: color } = useUnistyles().theme.colors;
  return (
    <View style={styles.edge}>
      <GradientFill
        colors={[
          { color, opacity: 0 },
          { color, opacity: 0.14 },
        ]}
        angle={90}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  edge: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    width: ui.space[4],
    pointerEvents: 'none',
  },
});
