/** A calendar month in which the user picks a day, also by the arrow keys. */
import { useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { getCurrentLanguage, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { daysLater, monthsLater, today, weekdaysFor, weeksOfMonth } from './calendarDays';
import { weekdayNames } from './schedulePickers';

const WHOLE_DATE = { weekday: 'long', day: 'numeric', month: 'long', year: 'numeric' } as const;

type KeyEvent = { nativeEvent: { key: string }; preventDefault(): void };

const KEY_MOVES = new Map<string, (day: string) => string>([
  ['ArrowLeft', (day) => daysLater(day, -1)],
  ['ArrowRight', (day) => daysLater(day, 1)],
  ['ArrowUp', (day) => daysLater(day, -7)],
  ['ArrowDown', (day) => daysLater(day, 7)],
  ['PageUp', (day) => monthsLater(day, -1)],
  ['PageDown', (day) => monthsLater(day, 1)],
]);

/** `chosen` is a day such as "2026-03-01", or null. */
export function DateCalendar({
  chosen,
  onChoose,
}: {
  chosen: string | null;
  onChoose: (day: string) => void;
}) {
  const now = today();
  // After the user has looked at other months, a new `chosen` day brings its month back, even if the day was
  // typed elsewhere.
  const [moved, setMoved] = useState({ from: chosen, to: chosen ?? now });
  const cursor = moved.from === chosen ? moved.to : (chosen ?? moved.to);
  const move = (to: string) => setMoved({ from: chosen, to });

  const days = useRef(new Map<string, View | null>());
  const isByKey = useRef(false);
  useLayoutEffect(() => {
    if (isByKey.current) days.current.get(cursor)?.focus();
    isByKey.current = false;
  }, [cursor]);
  // Only browsers send these events.
  const keys = {
    onKeyDown: (event: KeyEvent) => {
      const next = KEY_MOVES.get(event.nativeEvent.key);
      if (!next) return;
      event.preventDefault();
      isByKey.current = true;
      move(next(cursor));
    },
  };

  const language = getCurrentLanguage();
  const weekdays = weekdaysFor(language);
  const inWords = (day: string, style: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(language, { ...style, timeZone: 'UTC' }).format(new Date(day));
  const month = inWords(cursor, { month: 'long', year: 'numeric' });
  return (
    <View role="group" aria-label={month} style={styles.calendar} testID="calendar">
      <View style={styles.head}>
        <IconButton
          icon="chevron-back"
          label={t('settingsScheduledTasks.previousMonth')}
          onPress={() => move(monthsLater(cursor, -1))}
          testID="calendar-previous"
        />
        <Text aria-live="polite" style={styles.month}>
          {month}
        </Text>
        <IconButton
          icon="chevron-forward"
          label={t('settingsScheduledTasks.nextMonth')}
          onPress={() => move(monthsLater(cursor, 1))}
          testID="calendar-next"
        />
      </View>
      <View aria-hidden style={styles.week}>
        {weekdays.map((weekday) => (
          <Text key={weekday} numberOfLines={1} style={styles.weekday}>
            {weekdayNames()[weekday]}
          </Text>
        ))}
      </View>
      <View {...keys}>
        {weeksOfMonth(cursor, weekdays).map((week, index) => (
          <View key={index} style={styles.week}>
            {week.map((day, place) =>
              day ? (
                <PlainPressable
                  key={day}
                  ref={(view) => {
                    days.current.set(day, view);
                  }}
                  // The calendar is a single tab stop, and the arrow keys move within it.
                  tabIndex={day === cursor ? 0 : -1}
                  aria-label={inWords(day, WHOLE_DATE)}
                  aria-selected={day === chosen}
                  feedback={day === chosen ? 'dim' : 'fill'}
                  onPress={() => onChoose(day)}
                  style={[styles.day, day === now && styles.today, day === chosen && styles.chosen]}
                  testID={`calendar-${day}`}
                >
                  <Text style={[styles.number, day === chosen && styles.chosenNumber]}>
                    {Number(day.slice(-2))}
                  </Text>
                </PlainPressable>
              ) : (
                <View key={place} style={styles.day} />
              ),
            )}
          </View>
        ))}
      </View>
    </View>
  );
}

const MAX_WIDTH = 336;

const styles = StyleSheet.create((theme) => ({
  calendar: { width: '100%', maxWidth: MAX_WIDTH, gap: ui.space[1] },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  month: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  week: { flexDirection: 'row' },
  weekday: { ...ui.type.caption, flex: 1, textAlign: 'center', color: theme.colors.textSecondary },
  day: {
    flex: 1,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'transparent',
  },
  today: { borderColor: theme.colors.textSecondary },
  chosen: { borderColor: 'transparent', backgroundColor: theme.colors.accent.base },
  number: { ...ui.type.body, color: theme.colors.text },
  chosenNumber: { ...semiBoldText(), color: theme.colors.accent.on },
}));
