/** Edits the schedule of a task, with pickers for common schedules and a text input for all others. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FormField, TextField } from '@/components/ui/FormField';
import type { ScheduledTaskSchedule } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import type { IntervalUnit, ScheduleEdits } from './buildEditedSchedule';
import { CronPickerFields } from './CronPickerFields';
import { type AtPickers, buildAt, buildCron, parseAtString, parseCronExpr } from './pickerValues';
import type { ScheduledTaskMistakes } from './scheduledTaskEdit';
import { type PillOption, PillSelector, TimeSelector } from './schedulePickers';
import { useLateError } from './useLateError';

const DATE_EXAMPLE = '2026-03-01';
const INTERVAL_EXAMPLE = '30';

export type ScheduleEditorProps = {
  /** The stored schedule. Its kind can be changed only if it is an old one without a time. */
  schedule: ScheduledTaskSchedule;
  edits: ScheduleEdits;
  onChange: (change: Partial<ScheduleEdits>) => void;
  mistakes: ScheduledTaskMistakes;
};

/** The pickers read the text only when the editor opens, so typing an expression doesn't move them. */
export function ScheduleEditor({ schedule, edits, onChange, mistakes }: ScheduleEditorProps) {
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
        <>
          <CronPickerFields
            pickers={cron}
            onPick={setCron}
            text={edits.editCron}
            onChange={(editCron) => onChange({ editCron })}
          />
          {cron.mode === 'custom' && (
            <TextField
              value={edits.editCron}
              onChangeText={(editCron) => onChange({ editCron })}
              placeholder={t('settingsScheduledTasks.cronPlaceholder')}
              accessibilityLabel={t('settingsScheduledTasks.schedule')}
              autoCapitalize="none"
              autoCorrect={false}
              style={styles.mono}
              testID="cron-text"
            />
          )}
        </>
      )}
      {edits.editKind === 'at' && (
        <AtEditor
          text={edits.editAt}
          isMistaken={mistakes.date}
          onChange={(editAt) => onChange({ editAt })}
        />
      )}
      {edits.editKind === 'every' && (
        <IntervalEditor edits={edits} isMistaken={mistakes.interval} onChange={onChange} />
      )}
    </View>
  );
}

function AtEditor({
  text,
  isMistaken,
  onChange,
}: {
  text: string;
  isMistaken: boolean;
  onChange: (text: string) => void;
}) {
  const [pickers, setPickers] = useState(() => parseAtString(text));
  const { error, field } = useLateError(
    isMistaken ? t('settingsScheduledTasks.dateMistaken', { example: DATE_EXAMPLE }) : undefined,
  );
  const pick = (change: Partial<AtPickers>) => {
    const next = { ...pickers, ...change };
    setPickers(next);
    onChange(buildAt(next));
  };
  return (
    <FormField label={t('settingsScheduledTasks.runAt')}>
      <View style={styles.columns}>
        <FormField label={t('settingsScheduledTasks.date')} error={error} style={styles.date}>
          <TextField
            {...field}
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

function IntervalEditor({
  edits,
  isMistaken,
  onChange,
}: Pick<ScheduleEditorProps, 'edits' | 'onChange'> & { isMistaken: boolean }) {
  const { error, field } = useLateError(
    isMistaken ? t('settingsScheduledTasks.intervalMistaken') : undefined,
  );
  const units: PillOption<IntervalUnit>[] = [
    { key: 'min', label: t('settingsScheduledTasks.unitMin') },
    { key: 'hr', label: t('settingsScheduledTasks.unitHr') },
    { key: 'day', label: t('settingsScheduledTasks.unitDay') },
  ];
  return (
    <FormField label={t('settingsScheduledTasks.interval')} error={error}>
      <View style={styles.row}>
        <TextField
          {...field}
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

const styles = StyleSheet.create({
  editor: { gap: ui.space[4] },
  mono: { ...Typography.mono() },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[3] },
  columns: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[4] },
  date: { flexGrow: 1, flexBasis: 160 },
  interval: { width: 80 },
});
