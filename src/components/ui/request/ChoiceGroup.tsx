/** The options of one question, between which the arrow keys move. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

type ChoiceGroupProps = {
  question: string;
  multiSelect: boolean;
  /** An option is sent as soon as it is pressed, not only marked. */
  sendsAtOnce?: boolean;
  /** A `ChoiceRow` for each option. */
  children: ReactNode;
};

export function ChoiceGroup({ question, multiSelect, sendsAtOnce = false, children }: ChoiceGroupProps) {
  return (
    <View
      {...(!multiSelect && { onKeyDown: sendsAtOnce ? moveByArrow : chooseByArrow })}
      role={multiSelect ? 'group' : 'radiogroup'}
      aria-label={revealHidden(question)}
      style={styles.options}
    >
      {children}
    </View>
  );
}

const ARROW_STEPS = new Map([
  ['ArrowUp', -1],
  ['ArrowLeft', -1],
  ['ArrowDown', 1],
  ['ArrowRight', 1],
]);

type KeyEvent = { key: string; currentTarget: unknown; preventDefault(): void };

/** Focuses the next option, as arrow keys do in a browser's own lists of options, and returns it. */
function moveByArrow(event: KeyEvent): HTMLElement | undefined {
  const { key, currentTarget } = event;
  const step = ARROW_STEPS.get(key);
  if (!step || !(currentTarget instanceof Element)) return undefined;
  const options = [...currentTarget.querySelectorAll<HTMLElement>('[role=radio]')];
  const current = options.findIndex((option) => option.matches(':focus'));
  const next = options[(current + step + options.length) % options.length];
  if (current < 0 || !next) return undefined;
  event.preventDefault();
  next.focus();
  return next;
}

function chooseByArrow(event: KeyEvent): void {
  const option = moveByArrow(event);
  if (option?.ariaChecked === 'false') option.click();
}

const styles = StyleSheet.create({ options: { gap: ui.space[2] } });
