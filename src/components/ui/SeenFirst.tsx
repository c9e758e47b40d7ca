/**
 * Around the buttons with which the user answers, approves, sends, pays, deletes or lets something in. They may appear,
 * change or move just before a press that was meant for another place. Until they can have been seen where they are,
 * they look faint and take no press.
 */
import { createContext, use, useLayoutEffect, useRef, useState } from 'react';
import { Platform, View, type ViewProps, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import { notePress, type SeenState, type SeenWatch, watchSeen } from './watchSeen';

/** Marks a button that only leads away, as "Cancel" does. On phones it must stand directly in the row. */
export const WAY_OUT: { mark: object; style: ViewStyle } = {
  mark: { dataSet: { wayOut: 'true' } },
  style: { zIndex: 2 },
};
const IN_WAY_OUT = '[data-way-out]';
/** Lets tools that press buttons find out whether they must wait first. */
const MARKS = { ready: { dataSet: { seenFirst: 'ready' } }, waits: { dataSet: { seenFirst: 'waits' } } };

/** Whether the buttons around take no press yet. Null where no such buttons are around. */
const WaitsContext = createContext<boolean | null>(null);

/** The look of a button that takes no press yet, or is about to take one. */
export function useWaitingLook(isWayOut = false): ViewStyle | null {
  const waits = use(WaitsContext);
  return waits === null || isWayOut ? null : waits ? styles.waits : styles.ready;
}

/** A key moves the focus before the task that handles it ends. */
const SAME_TASK_MS = 50;
let steppedAt = Number.NEGATIVE_INFINITY;

/** The button on which the pointer has gone down, if it takes the press. */
let pressed: { button: Element; event: PointerEvent } | null = null;
/** How far the pointer moves during a press, in points. Further, and the user has thought better of it. */
const SAME_PLACE = 12;

/** A list may move the button while it is pressed. The browser then gives the click to what is around it. */
function returnClick(event: MouseEvent): void {
  const press = pressed;
  if (!press || isWithoutPointer(event)) return;
  pressed = null;
  const { button } = press;
  const moved = Math.hypot(event.clientX - press.event.clientX, event.clientY - press.event.clientY);
  if (!(button instanceof HTMLElement) || !button.isConnected || moved > SAME_PLACE) return;
  if (event.target instanceof Node && button.contains(event.target)) return;
  event.preventDefault();
  event.stopPropagation();
  button.click();
}

// Runs as the module loads, because the press comes before the buttons. Phones have the system's own dialogs.
if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  document.addEventListener('pointerup', notePress, listen);
  const forget = () => {
    pressed = null;
  };
  document.addEventListener('pointerdown', forget, listen);
  document.addEventListener('click', returnClick, true);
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

  // A layout effect, since other effects run only after the buttons are on screen, where a press may come first.
  useLayoutEffect(() => {
    if (about.subject === null || !area.current) return;
    const watching = watchSeen(area.current, byPress, (state) => setLatest({ about, state }));
    watch.current = watching;
    const element = viewElement(area.current);
    if (!element) return () => watching.stop();
    // A click counts as what was seen when the pointer went down.
    let isMeant = false;
    const judge = (event: PointerEvent) => {
      const isReadOut = isOfScreenReader(event);
      if (isReadOut) watching.accept();
      if (!(event.target instanceof Element)) return;
      isMeant = isReadOut || watching.isMeant(event.target);
      const button = event.target.closest('[tabindex="0"]');
      if (isMeant && button && element.contains(button)) pressed = { button, event };
    };
    const isHeld = (event: MouseEvent) =>
      !isMeant && !isWithoutPointer(event) && !isTyped(event.target) && !leadsAway(event.target);
    const keepFocus = (event: MouseEvent) => {
      if (isHeld(event)) event.preventDefault();
    };
    const holdClick = (event: MouseEvent) => {
      if (!isHeld(event)) return;
      event.preventDefault();
      event.stopPropagation();
      watching.refuse();
    };
    const listening = new AbortController();
    const listen = { capture: true, signal: listening.signal };
    element.addEventListener('pointerdown', judge, listen);
    element.addEventListener('mousedown', keepFocus, listen);
    element.addEventListener('click', holdClick, listen);
    return () => {
      watching.stop();
      listening.abort();
      // The buttons may be about something else by now.
      pressed = null;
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
      {...MARKS[isSeen ? 'ready' : 'waits']}
      {...{ onKeyDownCapture: holdKey, onFocus: noteFocus }}
      ref={area}
      style={style}
    >
      <WaitsContext value={!isSeen && state !== 'moved'}>{children}</WaitsContext>
      {!isSeen && Platform.OS !== 'web' && (
        // Takes the touches of the buttons below it.
        <View
          aria-hidden
          testID="seen-first"
          onStartShouldSetResponder={() => true}
          onResponderRelease={() => watch.current?.refuse()}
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

/** Some of them move a pointer of no size. */
const isOfScreenReader = ({ width, height }: PointerEvent) => width === 0 && height === 0;

/** Of what comes and goes while an agent writes, nothing flickers. */
const SOFTLY = { _web: { transition: 'opacity 200ms' } };

const styles = StyleSheet.create({
  waits: { opacity: 0.46, ...SOFTLY },
  ready: SOFTLY,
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
