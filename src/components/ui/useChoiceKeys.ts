import { useRef } from 'react';
import type { View } from 'react-native';

type KeyEvent = { nativeEvent: { key: string }; currentTarget?: unknown; preventDefault(): void };

/**
 * The number of entries by which a key moves the choice. Only browsers send these events and leave the keys
 * to the app.
 */
const KEY_STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
  [' ', 0],
]);
/** Users of screen readers are told to choose among radio buttons with these. From a tab, they scroll the page. */
const RADIO_STEPS = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
]);

/**
 * Makes a row of choices a single tab stop, in which the arrow keys move the choice. Returns the props for
 * the choice at an index. `active` may be -1.
 * `choose` also gets whether an arrow key chose, which may only be on its way to another choice.
 */
export function useChoiceKeys(
  count: number,
  active: number,
  choose: (index: number, isMoving: boolean) => void,
) {
  const choices = useRef(new Map<number, View | null>());
  return (index: number) => ({
    ref: (choice: View | null) => {
      choices.current.set(index, choice);
    },
    tabIndex: index === Math.max(0, active) ? (0 as const) : (-1 as const),
    onKeyDown: (event: KeyEvent) => {
      const { key } = event.nativeEvent;
      const isRadio = event.currentTarget instanceof Element && event.currentTarget.matches('[role=radio]');
      const step = KEY_STEPS.get(key) ?? (isRadio ? RADIO_STEPS.get(key) : undefined);
      if (step === undefined) return;
      event.preventDefault();
      const next = (index + step + count) % count;
      choose(next, step !== 0);
      choices.current.get(next)?.focus();
    },
  });
}
