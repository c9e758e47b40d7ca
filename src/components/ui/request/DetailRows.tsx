/** What an agent asks for, row by row, and whole: nobody should allow what they have not seen. */
import { useState } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DetailRow } from '@/attention/cardTitles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { CHARS_AT_ONCE, TextPieces } from '../TextPieces';
import { dockStyles } from './dockStyles';

/** About half of a phone's screen. */
const FOLDED = { chars: 600, lines: 12 };

export function DetailRows({ rows, testID }: { rows: readonly DetailRow[]; testID?: string }) {
  if (rows.length === 0) return null;
  return (
    <View style={dockStyles.summary} testID={testID}>
      {rows.map(({ label, value, monospace }, index) => (
        <View key={`${index}:${label}`} style={dockStyles.detailRow}>
          <Text style={dockStyles.detailLabel}>{revealHidden(label)}</Text>
          <View style={styles.value}>
            <LongText text={value} firstChars={CHARS_AT_ONCE} style={monospace && dockStyles.monospace} />
          </View>
        </View>
      ))}
    </View>
  );
}

type LongTextProps = {
  text: string;
  /** How much of it shows at first. */
  firstChars?: number;
  style?: StyleProp<TextStyle>;
};

/** A text whose end is folded, under a button with the number of hidden characters. */
export function LongText({ text, firstChars = foldedLength(text), style }: LongTextProps) {
  const [openedChars, setOpenedChars] = useState(0);
  const shownChars = Math.max(firstChars, openedChars);
  const hiddenChars = text.length - shownChars;
  return (
    <>
      <TextPieces
        selectable
        style={[dockStyles.detailValue, style]}
        text={revealHidden(hiddenChars > 0 ? `${text.slice(0, shownChars).trimEnd()}…` : text)}
      />
      {hiddenChars > 0 && (
        <PlainPressable
          aria-expanded={false}
          onPress={() => setOpenedChars(Math.max(CHARS_AT_ONCE, 2 * shownChars))}
          style={styles.more}
          testID="detail-more"
        >
          <Text style={styles.moreText}>{t('toolView.showMore', { count: hiddenChars })}</Text>
        </PlainPressable>
      )}
    </>
  );
}

function foldedLength(text: string): number {
  return Math.min(FOLDED.chars, text.split('\n', FOLDED.lines).join('\n').length);
}

const styles = StyleSheet.create((theme) => ({
  value: { flex: 1, minWidth: 0 },
  more: { alignSelf: 'flex-start', minHeight: ui.control.input, justifyContent: 'center' },
  moreText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
}));
