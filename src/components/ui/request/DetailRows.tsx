/**
 * What an agent asks for, row by row. A long value is cut, and a button with the number of hidden characters shows
 * more.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DetailRow } from '@/attention/cardTitles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { dockStyles } from './dockStyles';

/** About half of a phone's screen. */
const FOLDED = { chars: 600, lines: 12 };
const FOLDED_BRIEF = { chars: 100, lines: 2 };
/** A text of megabytes in one element would block the page for seconds. */
const OPENED_CHARS = 20_000;

type DetailRowsProps = {
  rows: readonly DetailRow[];
  /** Cuts values earlier, because a better view above shows the same. */
  brief?: boolean;
  testID?: string;
};

export function DetailRows({ rows, brief = false, testID }: DetailRowsProps) {
  if (rows.length === 0) return null;
  return (
    <View style={dockStyles.summary} testID={testID}>
      {rows.map(({ label, value, monospace }, index) => (
        <View key={`${index}:${label}`} style={dockStyles.detailRow}>
          <Text style={dockStyles.detailLabel}>{revealHidden(label)}</Text>
          <View style={styles.value}>
            <LongText text={value} folded={brief ? FOLDED_BRIEF : undefined} monospace={monospace} />
          </View>
        </View>
      ))}
    </View>
  );
}

type LongTextProps = { text: string; folded?: typeof FOLDED; monospace?: boolean };

export function LongText({ text, folded = FOLDED, monospace = false }: LongTextProps) {
  const [openedChars, setOpenedChars] = useState(0);
  const shownChars = openedChars || foldedLength(text, folded);
  const hiddenChars = text.length - shownChars;
  return (
    <>
      <Text selectable style={[dockStyles.detailValue, monospace && dockStyles.monospace]}>
        {revealHidden(hiddenChars > 0 ? `${text.slice(0, shownChars).trimEnd()}…` : text)}
      </Text>
      {hiddenChars > 0 && (
        <PlainPressable
          aria-expanded={false}
          onPress={() => setOpenedChars(openedChars * 2 || OPENED_CHARS)}
          style={styles.more}
          testID="detail-more"
        >
          <Text style={styles.moreText}>{t('toolView.showMore', { count: hiddenChars })}</Text>
        </PlainPressable>
      )}
    </>
  );
}

function foldedLength(text: string, { chars, lines }: typeof FOLDED): number {
  return Math.min(chars, text.split('\n', lines).join('\n').length);
}

const styles = StyleSheet.create((theme) => ({
  value: { flex: 1, minWidth: 0 },
  more: { alignSelf: 'flex-start', minHeight: ui.control.input, justifyContent: 'center' },
  moreText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
}));
