import { useEffect, useRef, useState } from 'react';
import { Platform, type StyleProp, TextInput, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { useLatest } from '@/loading/useLatest';
import { beginNativeTextSelection } from '@/platform/nativeTextSelection';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { clampRange, type SelectionRange } from './selectionRange';
import { createSelectionTracker, type SelectionListener } from './selectionTracker';

export type InPlaceSelectableTextProps = Partial<Omit<SelectionListener, 'onForce'>> & {
  text: string;
  /** Read only at the first render. Without it, the whole text is selected. */
  initialSelection?: SelectionRange;
  /** Font and colour. */
  style?: StyleProp<TextStyle>;
};

/** A field that is still growing loses its selection. */
const START_AFTER_LAYOUT_MS = 120;

/** Plain text with the platform's selection handles on it, which only a text field has. */
export function InPlaceSelectableText(props: InPlaceSelectableTextProps) {
  // The compiler mistakes the tracker's callbacks for reads of `latest` during render.
  'use no memo';
  const { text, initialSelection = { start: 0, end: text.length }, style } = props;
  const field = useRef<TextInput>(null);
  const latest = useLatest(props);

  const [initial] = useState(() => clampRange(initialSelection, text.length));
  const [forced, setForced] = useState<SelectionRange | null>(null);
  const [contentHeight, setContentHeight] = useState(0);
  const [begun, setBegun] = useState(false);
  const [tracker] = useState(() =>
    createSelectionTracker(initial, {
      onSelectionChange: (range, dragging) => latest.current.onSelectionChange?.(range, dragging),
      onSelectionDragChange: (dragging, range) => latest.current.onSelectionDragChange?.(dragging, range),
      onForce: setForced,
    }),
  );

  useEffect(() => {
    latest.current.onSelectionChange?.(initial, false);
    return tracker.stop;
  }, [initial, tracker, latest]);

  useEffect(() => {
    if (begun || contentHeight === 0) return;
    const timer = setTimeout(() => {
      setBegun(true);
      void beginNativeTextSelection(field.current, initial.start, initial.end).then(tracker.begun);
    }, START_AFTER_LAYOUT_MS);
    return () => clearTimeout(timer);
  }, [begun, contentHeight, initial, tracker]);

  return (
    <View style={{ minHeight: contentHeight }} onTouchEnd={tracker.lifted} onTouchCancel={tracker.lifted}>
      {/* A field has no width of its own, and the bubble takes that of its content. */}
      <Text aria-hidden style={[styles.text, style, styles.unseen]}>
        {text}
      </Text>
      <TextInput
        ref={field}
        testID="in-place-selection"
        value={text}
        multiline
        // Android lets nobody select in a field that is read-only; `value` undoes every edit there.
        readOnly={Platform.OS !== 'android'}
        showSoftInputOnFocus={false}
        caretHidden
        spellCheck={false}
        scrollEnabled={false}
        selection={forced ?? undefined}
        onSelectionChange={({ nativeEvent }) => tracker.selected(nativeEvent.selection)}
        onContentSizeChange={({ nativeEvent }) => setContentHeight(nativeEvent.contentSize.height)}
        style={[styles.text, style, styles.field]}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  text: { ...ui.type.chat, ...Typography.default(), color: theme.colors.text },
  unseen: { opacity: 0 },
  field: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    margin: 0,
    padding: 0,
    overflow: 'hidden',
    textAlignVertical: 'top',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
}));
