/** A question of an agent above its options. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import { Text } from '../Text';
import { dockStyles } from './dockStyles';
import { RequestHeading } from './RequestHeading';

type QuestionBlockProps = {
  /** A word or two on what it is about. */
  header?: string;
  question: string;
  multiSelect: boolean;
  /** Shows a question mark, for cards without a heading of their own. */
  hasGlyph?: boolean;
  /** An option is sent as soon as it is pressed, not only marked. */
  sendsAtOnce?: boolean;
  /** A `ChoiceRow` for each option. */
  children: ReactNode;
  testID?: string;
  titleTestID?: string;
  modeTestID?: string;
};

export function QuestionBlock({
  header = '',
  question,
  multiSelect,
  hasGlyph = false,
  sendsAtOnce = false,
  children,
  testID,
  titleTestID,
  modeTestID,
}: QuestionBlockProps) {
  const shownQuestion = revealHidden(question);
  const words = (
    <>
      {header !== '' && (
        <View style={styles.chip}>
          <Text style={styles.chipText}>{revealHidden(header)}</Text>
        </View>
      )}
      <Text style={dockStyles.title} testID={titleTestID}>
        {shownQuestion}
      </Text>
      <Text style={dockStyles.hint} testID={modeTestID}>
        {t(multiSelect ? 'i18nWobba.inlineChoiceMulti' : 'i18nWobba.inlineChoiceSingle')}
      </Text>
    </>
  );
  return (
    <View style={dockStyles.body} testID={testID}>
      {hasGlyph ? (
        <RequestHeading icon="help-circle-outline">{words}</RequestHeading>
      ) : (
        <View style={styles.words}>{words}</View>
      )}
      <View
        {...(!multiSelect && { onKeyDown: sendsAtOnce ? moveByArrow : chooseByArrow })}
        role={multiSelect ? 'group' : 'radiogroup'}
        aria-label={shownQuestion}
        style={styles.options}
      >
        {children}
      </View>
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

const styles = StyleSheet.create((theme) => ({
  words: { gap: ui.space[1] },
  chip: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.space[1],
    backgroundColor: theme.colors.chat.panelLow,
  },
  chipText: {
    ...ui.type.caption,
    ...semiBoldText(),
    textTransform: 'uppercase',
    color: theme.colors.textSecondary,
  },
  options: { gap: ui.space[2] },
}));
