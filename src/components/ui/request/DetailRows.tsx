/**
 * What an agent asks for, row by row. A long value is cut, and a button with the number of hidden characters shows
 * more.
 */
import { useEffect, useState } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DetailRow } from '@/attention/cardTitles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { withEntry } from '@/utils/mapEntries';
import { revealHidden } from '@/utils/revealHidden';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { dockStyles } from './dockStyles';
import { noteFolded, type PartName, useIsInToolCard, useRequestPart } from './requestSight';

/** About half of a phone's screen. */
const FOLDED = { chars: 600, lines: 12 };
/** A longer value that only the tool's card shows well stays out of the way until the user wants it here. */
const COPY = { chars: 100, lines: 2 };
/** A text of megabytes in one element would block the page for seconds. */
const OPENED_CHARS = 20_000;
/** The length of a line on a wide screen. */
const LINE_CHARS = 100;

type DetailRowsProps = {
  rows: readonly DetailRow[];
  /** The request whose answers say how many lines were not shown. */
  requestId?: string | null;
  /** Tells apart the rows of one request that stand in two places. */
  part?: PartName;
  testID?: string;
};

export function DetailRows({ rows, requestId = null, part = 'rows', testID }: DetailRowsProps) {
  const [openedChars, setOpenedChars] = useState<ReadonlyMap<number, number>>(new Map());
  const view = useRequestPart(requestId, part);
  const isInToolCard = useIsInToolCard(requestId);
  const values = rows.map((row, index) => {
    const opened = openedChars.get(index);
    const isAside =
      !opened && !!row.isInCard && (isInToolCard || foldedLength(row.value, COPY) < row.value.length);
    return { ...row, index, isAside, shownChars: isAside ? 0 : (opened ?? foldedLength(row.value, FOLDED)) };
  });
  // What the user sees in the card above needs no button here.
  const aside = isInToolCard ? [] : values.filter(({ isAside }) => isAside);
  const linesHidden = (isInCard: boolean) =>
    values
      .filter((row) => !!row.isInCard === isInCard)
      .reduce((lines, { value, shownChars }) => lines + hiddenLines(value, shownChars), 0);
  const here = linesHidden(false);
  const inCard = linesHidden(true);
  useEffect(() => {
    if (requestId !== null) noteFolded(requestId, part, { here, inCard });
  }, [requestId, part, here, inCard]);

  if (rows.length === 0) return null;
  return (
    <View ref={view} style={dockStyles.summary} testID={testID}>
      {values.map(
        ({ label, value, monospace, index, isAside, shownChars }) =>
          !isAside && (
            <View key={`${index}:${label}`} style={dockStyles.detailRow}>
              <Text style={dockStyles.detailLabel}>{revealHidden(label)}</Text>
              <View style={styles.value}>
                <FoldedText
                  text={value}
                  shownChars={shownChars}
                  onMore={() =>
                    setOpenedChars(withEntry(openedChars, index, moreChars(openedChars.get(index))))
                  }
                  style={monospace && dockStyles.monospace}
                />
              </View>
            </View>
          ),
      )}
      {aside.length > 0 && (
        <MoreButton
          hiddenChars={aside.reduce((chars, { value }) => chars + value.length, 0)}
          onPress={() => {
            const opened = aside.map(({ index }) => [index, moreChars()] as const);
            setOpenedChars(new Map([...openedChars, ...opened]));
          }}
        />
      )}
    </View>
  );
}

/** One text of a request, folded in the same way. */
export function LongText({ text, style }: { text: string; style?: StyleProp<TextStyle> }) {
  const [openedChars, setOpenedChars] = useState<number>();
  return (
    <FoldedText
      text={text}
      shownChars={openedChars ?? foldedLength(text, FOLDED)}
      onMore={() => setOpenedChars(moreChars(openedChars))}
      style={style}
    />
  );
}

type FoldedTextProps = {
  text: string;
  shownChars: number;
  onMore: () => void;
  style?: StyleProp<TextStyle>;
};

function FoldedText({ text, shownChars, onMore, style }: FoldedTextProps) {
  const hiddenChars = text.length - shownChars;
  return (
    <>
      <Text selectable style={[dockStyles.detailValue, style]}>
        {revealHidden(hiddenChars > 0 ? `${text.slice(0, shownChars).trimEnd()}…` : text)}
      </Text>
      {hiddenChars > 0 && <MoreButton hiddenChars={hiddenChars} onPress={onMore} />}
    </>
  );
}

function MoreButton({ hiddenChars, onPress }: { hiddenChars: number; onPress: () => void }) {
  return (
    <PlainPressable aria-expanded={false} onPress={onPress} style={styles.more} testID="detail-more">
      <Text style={styles.moreText}>{t('toolView.showMore', { count: hiddenChars })}</Text>
    </PlainPressable>
  );
}

const moreChars = (openedChars = OPENED_CHARS / 2) => openedChars * 2;

function foldedLength(text: string, { chars, lines }: typeof FOLDED): number {
  return Math.min(chars, text.split('\n', lines).join('\n').length);
}

/** How many lines of the text follow after the part that is shown. */
export function hiddenLines(text: string, shownChars: number): number {
  const hidden = text.slice(shownChars).replace(/^\n/, '');
  return hidden === '' ? 0 : Math.max(hidden.split('\n').length, Math.ceil(hidden.length / LINE_CHARS));
}

const styles = StyleSheet.create((theme) => ({
  value: { flex: 1, minWidth: 0 },
  more: { alignSelf: 'flex-start', minHeight: ui.control.input, justifyContent: 'center' },
  moreText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
}));
