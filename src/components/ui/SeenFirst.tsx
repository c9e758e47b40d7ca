/**
 * Around the buttons with which the user answers, approves, sends, pays, deletes or lets something in. They may appear,
 * change or move just before a press that was meant for another place. Until they can have been seen they lie under a
 * shield, which takes such presses.
 */
import { useEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, View, type ViewProps, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { renderNow } from '@/platform/renderNow';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import { notePress, type SeenWatch, watchSeen } from './watchSeen';

/** Marks a button that only leads away, as "Cancel" does. If it stands directly in the row, it lies above the shield. */
export const WAY_OUT: { mark: object; style: ViewStyle } = {
  mark: { dataSet: { wayOut: 'true' } },
  style: { zIndex: 2 },
};
const IN_WAY_OUT = '[data-way-out]';
/** Lets tools that press buttons find out whether they must wait first. */
const MARK = { dataSet: { seenFirst: 'true' } };

/** A key moves the focus before the task that handles it ends. */
const SAME_TASK_MS = 50;
let steppedAt = Number.NEGATIVE_INFINITY;

// Runs as the module loads, because the press comes before the buttons. Phones have the system's own dialogs.
if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  document.addEventListener('pointerup', notePress, listen);
  document.addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'Enter' || pressesButton(event)) notePress();
      // A browser that fills in a form sends key events without a key.
      if (/^(Tab|Arrow)/.test(event.key)) steppedAt = performance.now();
    },
    listen,
  );
}

export type SeenFirstProps = ViewProps & {
  /** What the buttons are about, if that can change while they stay. Null while there is nothing to answer. */
  of?: unknown;
  /** Whether only the user's own presses show or change them, as far as this place knows. */
  byPress?: boolean;
};

export function SeenFirst({ of: subject, byPress = false, children, ...rest }: SeenFirstProps) {
  const area = useRef<View>(null);
  const watch = useRef<SeenWatch>(null);
  // A new object for each change, since what comes back soon has not been seen there again.
  const [about, setAbout] = useState({ subject });
  if (about.subject !== subject) setAbout({ subject });
  const [seen, setSeen] = useState<object | null>(null);
  const isSeen = subject === null || seen === about;
  /** What the buttons were about when the user moved the focus among them by a key. */
  const stepped = useRef<object>(null);

  useEffect(() => {
    if (about.subject === null || !area.current) return;
    const watching = watchSeen(area.current, byPress, (isSeen) => setSeen(isSeen ? about : null));
    watch.current = watching;
    const element = viewElement(area.current);
    const holdClick = (event: MouseEvent) => {
      if (isWithoutPointer(event) || leadsAway(event.target) || !watching.hasJustMoved()) return;
      event.preventDefault();
      event.stopPropagation();
    };
    // A pointer that arrives just after they have moved was under way to something else.
    const noteArrival = () => {
      if (watching.hasJustMoved()) renderNow(() => setSeen(null));
    };
    element?.addEventListener('pointermove', noteArrival, true);
    element?.addEventListener('click', holdClick, true);
    return () => {
      watching.stop();
      element?.removeEventListener('pointermove', noteArrival, true);
      element?.removeEventListener('click', holdClick, true);
    };
  }, [about, byPress]);

  // A dialog also focuses one of its buttons by itself, and the browser does when its window gets the focus back.
  const noteFocus = () => {
    if (performance.now() - steppedAt < SAME_TASK_MS) stepped.current = about;
  };
  const holdKey = (event: KeyEvent) => {
    if (isSeen || stepped.current === about || !pressesButton(event)) return;
    event.preventDefault();
    event.stopPropagation();
    watch.current?.postpone();
  };
  return (
    <View {...rest} {...MARK} {...{ onKeyDownCapture: holdKey, onFocus: noteFocus }} ref={area}>
      {children}
      {!isSeen && (
        <View
          aria-hidden
          testID="seen-first"
          onStartShouldSetResponder={() => true}
          onResponderGrant={() => watch.current?.postpone()}
          {...KEEPS_FOCUS}
          style={styles.shield}
        />
      )}
    </View>
  );
}

type KeyEvent = Pick<KeyboardEvent, 'key' | 'target' | 'preventDefault' | 'stopPropagation'>;

function pressesButton({ key, target }: Pick<KeyEvent, 'key' | 'target'>): boolean {
  const isTyped = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  return (key === 'Enter' || key === ' ') && !isTyped && !leadsAway(target);
}

const leadsAway = (target: unknown) => target instanceof Element && target.closest(IN_WAY_OUT) !== null;

/** As screen readers press, and only what they have read out. */
const isWithoutPointer = ({ detail }: MouseEvent) => detail === 0;

/** In browsers a press would move the focus, and the views around would get the click. */
const KEEPS_FOCUS: object = {
  onMouseDown: (event: GestureResponderEvent) => event.preventDefault(),
  onClick: (event: GestureResponderEvent) => event.stopPropagation(),
};

const styles = StyleSheet.create({
  // Buttons take presses a little beyond their edges.
  shield: {
    position: 'absolute',
    top: -ui.space[2],
    right: -ui.space[2],
    bottom: -ui.space[2],
    left: -ui.space[2],
    zIndex: 1,
  },
});
