/** Pickers that create the cron expression of a task with one time of day. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FormField } from '@/components/ui/FormField';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { buildCron, type CronMode, type CronPickers, cronFields, withCronTime } from './pickerValues';
import { NumberField, PillSelector, TimeSelector, weekdayNames } from './schedulePickers';

const MODES = ['daily', 'weekly', 'monthly', 'custom'] as const;

export function CronPickerFields({
  pickers,
  onPick,
  text,
  onChange,
}: {
  pickers: CronPickers;
  onPick: (pickers: CronPickers) => void;
  /** The cron expression. */
  text: string;
  onChange: (text: string) => void;
}) {
  const { mode, hour, minute, dow, dom } = pickers;
  const pick = (change: Partial<CronPickers>) => {
    const next = { ...pickers, ...change };
    onPick(next);
    return next;
  };
  const chooseMode = (chosen: CronMode) => {
    if (chosen === mode) return;
    const next = pick({ mode: chosen });
    if (chosen !== 'custom') onChange(buildCron(next));
  };
  const labels: Record<CronMode, string> = {
    daily: t('settingsScheduledTasks.cronDaily'),
    weekly: t('settingsScheduledTasks.cronWeekly'),
    monthly: t('settingsScheduledTasks.cronMonthly'),
    custom: t('settingsScheduledTasks.cronCustom'),
  };
  return (
    <>
      <FormField label={t('settingsScheduledTasks.schedule')}>
        <PillSelector
          options={MODES.map((key) => ({ key, label: labels[key] }))}
          selected={mode}
          onSelect={chooseMode}
          testIdPrefix="cron"
        />
      </FormField>
      {mode !== 'custom' && (
        <FormField label={t('settingsScheduledTasks.time')}>
          <TimeSelector
            hour={hour}
            minute={minute}
            onChange={(nextHour, nextMinute) =>
              onChange(withCronTime(text, pick({ hour: nextHour, minute: nextMinute })))
            }
          />
        </FormField>
      )}
      {mode === 'weekly' && (
        <FormField label={t('settingsScheduledTasks.dayOfWeek')}>
          <PillSelector
            round
            options={weekdayNames().map((label, day) => ({ key: String(day), label }))}
            // None is selected for an expression with several days.
            selected={/[-,/]/.test(cronFields(text)[4] ?? '') ? '' : String(dow)}
            onSelect={(day) => onChange(buildCron(pick({ dow: Number(day) })))}
            testIdPrefix="cron-day"
          />
        </FormField>
      )}
      {mode === 'monthly' && (
        <FormField label={t('settingsScheduledTasks.dayOfMonth')}>
          <View style={styles.row}>
            <NumberField
              value={dom}
              min={1}
              max={31}
              onChange={(day) => onChange(buildCron(pick({ dom: day })))}
              testID="cron-day-of-month"
            />
            <Text>{t('settingsScheduledTasks.dayOfMonthSuffix')}</Text>
          </View>
        </FormField>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[3] },
});
