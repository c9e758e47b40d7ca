/**
 * Around the buttons with which the user answers, approves, sends, pays, deletes or lets something in. They may appear,
 * change or move just before a press that was meant for another place. Until they can have been seen where they are,
 * they lie under a shield, which takes such presses. After one they look faint until they take the next.
 */
import { useEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, View, type ViewProps, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { renderNow } from '@/platform/renderNow';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import { isRepeated, notePress, type SeenState, type SeenWatch, watchSeen } from './watchSeen';

/** Marks a button that only leads away, as "Cancel" does. If it stands directly in the row, it lies above the shield. */
export const WAY_OUT: { mark: object; style: ViewStyle } = {
  mark: { dataSet: { wayOut: 'true' } },
  style: { zIndex: 2 },
};
const IN_WAY_OUT = '[data-way-out]';
/** Lets tools that press buttons find out whether they must wait first. */
const MARK = { dataSet: { seenFirst: 'true' } };

const pressOf = ({ clientX: x, clientY: y, target }: PointerEvent) => ({
  x,
  y,
  area: target instanceof Element ? target.closest('[data-seen-first]') : null,
});

/** A key moves the focus before the task that handles it ends. */
const SAME_TASK_MS = 50;
let steppedAt = Number.NEGATIVE_INFINITY;

// Runs as the module loads, because the press comes before the buttons. Phones have the system's own dialogs.
if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  document.addEventListener('pointerup', (event) => notePress(pressOf(event)), listen);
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

export function SeenFirst({ of: subject, byPress = false, style, children, ...rest }: SeenFirstProps) {
  const area = useRef<View>(null);
  const watch = useRef<SeenWatch>(null);
  // A new object for each change, since what comes back soon has not been seen there again.
  const [about, setAbout] = useState({ subject });
  if (about.subject !== subject) setAbout({ subject });
  const [latest, setLatest] = useState<{ about: object; state: SeenState }>();
  const state = latest?.about === about ? latest.state : 'unseen';
  const isSeen = subject === null || state === 'seen';
  /** What the buttons were about when the user moved the focus among them by a key. */
  const stepped = useRef<object>(null);

  useEffect(() => {
    if (about.subject === null || !area.current) return;
    const watching = watchSeen(area.current, byPress, (state) => setLatest({ about, state }));
    watch.current = watching;
    const element = viewElement(area.current);
    // They may have moved since the last look. A pointer that arrives just then was under way to something else.
    const look = () => {
      let isSeen = false;
      renderNow(() => {
        isSeen = watching.look();
      });
      return isSeen;
    };
    // A click counts as what was seen when the pointer went down.
    let isMeant = false;
    const judge = (event: PointerEvent) => {
      isMeant = look() && !isRepeated(pressOf(event));
    };
    const holdClick = (event: MouseEvent) => {
      if (isMeant || isWithoutPointer(event) || isTyped(event.target) || leadsAway(event.target)) return;
      event.preventDefault();
      event.stopPropagation();
      watching.refuse();
    };
    element?.addEventListener('pointermove', look, true);
    element?.addEventListener('pointerdown', judge, true);
    element?.addEventListener('click', holdClick, true);
    return () => {
      watching.stop();
      element?.removeEventListener('pointermove', look, true);
      element?.removeEventListener('pointerdown', judge, true);
      element?.removeEventListener('click', holdClick, true);
    };
  }, [about, byPress]);

  // A dialog also focuses one of its buttons by itself, and the browser does when its window gets the focus back.
  const noteFocus = () => {
    if (performance.now() - steppedAt < SAME_TASK_MS) stepped.current = about;
  };
  const holdKey = (event: KeyEvent) => {
    const isThere = subject === null || watch.current?.isOnScreen();
    if ((isThere && (isSeen || stepped.current === about)) || !pressesButton(event)) return;
    event.preventDefault();
    event.stopPropagation();
    watch.current?.refuse();
  };
  return (
    <View
      {...rest}
      {...MARK}
      {...{ onKeyDownCapture: holdKey, onFocus: noteFocus }}
      ref={area}
      style={[style, state === 'refused' && styles.faint]}
    >
      {children}
      {!isSeen && (
        <View
          aria-hidden
          testID="seen-first"
          onStartShouldSetResponder={() => true}
          onResponderRelease={() => watch.current?.refuse()}
          {...KEEPS_FOCUS}
          style={styles.shield}
        />
      )}
    </View>
  );
}

type KeyEvent = Pick<KeyboardEvent, 'key' | 'target' | 'preventDefault' | 'stopPropagation'>;

function pressesButton({ key, target }: Pick<KeyEvent, 'key' | 'target'>): boolean {
  return (key === 'Enter' || key === ' ') && !isTyped(target) && !leadsAway(target);
}

const isTyped = (target: unknown) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

const leadsAway = (target: unknown) => target instanceof Element && target.closest(IN_WAY_OUT) !== null;

/** As screen readers press, and only what they have read out. */
const isWithoutPointer = ({ detail }: MouseEvent) => detail === 0;

/** In browsers a press would move the focus, and the views around would get the click. */
const KEEPS_FOCUS: object = {
  onMouseDown: (event: GestureResponderEvent) => event.preventDefault(),
  onClick: (event: GestureResponderEvent) => event.stopPropagation(),
};

const styles = StyleSheet.create({
  faint: { opacity: 0.46 },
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
