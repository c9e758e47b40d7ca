/** Changes when a task runs, with pickers for what most people want and a text for the rest. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FormField, TextField } from '@/components/ui/FormField';
import { Text } from '@/components/ui/Text';
import type { ScheduledTaskSchedule } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import type { IntervalUnit, ScheduleEdits } from './buildEditedSchedule';
import { formatCronHuman } from './scheduledTaskTexts';
import { NumberField, type PillOption, PillSelector, TimeSelector } from './schedulePickers';
import {
  type AtPickers,
  buildAt,
  buildCron,
  type CronMode,
  type CronPickers,
  cronFields,
  isWholeDate,
  parseAtString,
  parseCronExpr,
  withCronTime,
} from './scheduleText';

const DATE_EXAMPLE = '2026-03-01';
const INTERVAL_EXAMPLE = '30';

export type ScheduleEditorProps = {
  /** The stored one. Only an old entry without a time may change its kind. */
  schedule: ScheduledTaskSchedule;
  edits: ScheduleEdits;
  onChange: (change: Partial<ScheduleEdits>) => void;
};

/** The pickers are read from the texts once: what is typed into a text afterwards does not move them. */
export function ScheduleEditor({ schedule, edits, onChange }: ScheduleEditorProps) {
  const [cron, setCron] = useState(() => parseCronExpr(edits.editCron));
  const chooseKind = (editKind: ScheduleEdits['editKind']) => {
    const needsTime = editKind === 'cron' && !edits.editCron.trim();
    onChange({ editKind, ...(needsTime && { editCron: buildCron({ ...cron, mode: 'daily' }) }) });
  };
  return (
    <View style={styles.editor} testID="schedule-editor">
      {schedule.kind === 'manual' && (
        <FormField label={t('settingsScheduledTasks.repeat')}>
          <PillSelector
            options={[
              { key: 'manual', label: t('settingsScheduledTasks.scheduleManual') },
              { key: 'cron', label: t('settingsScheduledTasks.cronDaily') },
              { key: 'at', label: t('settingsScheduledTasks.runAt') },
            ]}
            selected={edits.editKind}
            onSelect={chooseKind}
            testIdPrefix="schedule-kind"
          />
        </FormField>
      )}
      {edits.editKind === 'cron' && (
        <CronEditor
          pickers={cron}
          onPick={setCron}
          text={edits.editCron}
          onChange={(editCron) => onChange({ editCron })}
        />
      )}
      {edits.editKind === 'at' && (
        <AtEditor text={edits.editAt} onChange={(editAt) => onChange({ editAt })} />
      )}
      {edits.editKind === 'every' && <IntervalEditor edits={edits} onChange={onChange} />}
    </View>
  );
}

function CronEditor({
  pickers,
  onPick,
  text,
  onChange,
}: {
  pickers: CronPickers;
  onPick: (pickers: CronPickers) => void;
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
  return (
    <>
      <FormField
        label={t('settingsScheduledTasks.schedule')}
        hint={mode === 'custom' ? undefined : formatCronHuman(text)}
      >
        <PillSelector options={cronModes()} selected={mode} onSelect={chooseMode} testIdPrefix="cron" />
      </FormField>
      {mode === 'custom' ? (
        <TextField
          value={text}
          onChangeText={onChange}
          placeholder={t('settingsScheduledTasks.cronPlaceholder')}
          accessibilityLabel={t('settingsScheduledTasks.schedule')}
          autoCapitalize="none"
          autoCorrect={false}
          style={styles.mono}
          testID="cron-text"
        />
      ) : (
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
            options={weekdays()}
            // None for a range of days: the hint above tells it.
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

function AtEditor({ text, onChange }: { text: string; onChange: (text: string) => void }) {
  const [pickers, setPickers] = useState(() => parseAtString(text));
  const pick = (change: Partial<AtPickers>) => {
    const next = { ...pickers, ...change };
    setPickers(next);
    if (isWholeDate(next.date)) onChange(buildAt(next));
  };
  return (
    <FormField label={t('settingsScheduledTasks.runAt')}>
      <View style={styles.columns}>
        <FormField label={t('settingsScheduledTasks.date')} style={styles.date}>
          <TextField
            value={pickers.date}
            onChangeText={(date) => pick({ date })}
            placeholder={DATE_EXAMPLE}
            autoCorrect={false}
            testID="schedule-date"
          />
        </FormField>
        <FormField label={t('settingsScheduledTasks.time')}>
          <TimeSelector
            hour={pickers.hour}
            minute={pickers.minute}
            onChange={(hour, minute) => pick({ hour, minute })}
          />
        </FormField>
      </View>
    </FormField>
  );
}

function IntervalEditor({ edits, onChange }: Pick<ScheduleEditorProps, 'edits' | 'onChange'>) {
  const units: PillOption<IntervalUnit>[] = [
    { key: 'min', label: t('settingsScheduledTasks.unitMin') },
    { key: 'hr', label: t('settingsScheduledTasks.unitHr') },
    { key: 'day', label: t('settingsScheduledTasks.unitDay') },
  ];
  return (
    <FormField label={t('settingsScheduledTasks.interval')}>
      <View style={styles.row}>
        <TextField
          value={edits.editEveryValue}
          onChangeText={(editEveryValue) => onChange({ editEveryValue })}
          placeholder={INTERVAL_EXAMPLE}
          inputMode="numeric"
          containerStyle={styles.interval}
          testID="schedule-interval"
        />
        <PillSelector
          options={units}
          selected={edits.editEveryUnit}
          onSelect={(editEveryUnit) => onChange({ editEveryUnit })}
          testIdPrefix="schedule-unit"
        />
      </View>
    </FormField>
  );
}

function cronModes(): PillOption<CronMode>[] {
  return [
    { key: 'daily', label: t('settingsScheduledTasks.cronDaily') },
    { key: 'weekly', label: t('settingsScheduledTasks.cronWeekly') },
    { key: 'monthly', label: t('settingsScheduledTasks.cronMonthly') },
    { key: 'custom', label: t('settingsScheduledTasks.cronCustom') },
  ];
}

function weekdays(): PillOption<string>[] {
  return [
    t('settingsScheduledTasks.dowSun'),
    t('settingsScheduledTasks.dowMon'),
    t('settingsScheduledTasks.dowTue'),
    t('settingsScheduledTasks.dowWed'),
    t('settingsScheduledTasks.dowThu'),
    t('settingsScheduledTasks.dowFri'),
    t('settingsScheduledTasks.dowSat'),
  ].map((label, day) => ({ key: String(day), label }));
}

const styles = StyleSheet.create({
  editor: { gap: ui.space[4] },
  mono: { ...Typography.mono() },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[3] },
  columns: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[4] },
  date: { flexGrow: 1, flexBasis: 160 },
  interval: { width: 80 },
});
