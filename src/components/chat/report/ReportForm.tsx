/** What the user chooses and adds to a diagnostics bundle. */

import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { TextField } from '@/components/ui/FormField';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModalBody } from '@/components/ui/modalCard/AppModalZones';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { DiagnosticsOptions } from '@/sync/ops/diagnostics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

const OPTION_TEXTS = [
  ['includeLogs', 'logs'],
  ['includeIncidents', 'incidents'],
  ['includeConversation', 'conversation'],
  ['includeState', 'state'],
  ['includeCrashReports', 'crashReports'],
  ['redactPii', 'redactPii'],
] as const;

type ReportFormProps = {
  /** The failure in the machine's words. */
  detail: string;
  options: DiagnosticsOptions;
  onOptions: (options: DiagnosticsOptions) => void;
  note: string;
  onNote: (note: string) => void;
};

export function ReportForm({ detail, options, onOptions, note, onNote }: ReportFormProps) {
  return (
    <AppModalBody contentContainerStyle={styles.body} testID="report-issue-form">
      <Details text={detail} />
      <View>
        {OPTION_TEXTS.map(([option, key]) => (
          <CheckboxRow
            key={option}
            label={t(`diagnostics.${key}`)}
            hint={t(`diagnostics.${key}Hint`)}
            checked={options[option]}
            onChange={(checked) => onOptions({ ...options, [option]: checked })}
          />
        ))}
      </View>
      <TextField
        value={note}
        onChangeText={onNote}
        multiline
        numberOfLines={3}
        placeholder={t('diagnostics.notesPlaceholder')}
        accessibilityLabel={t('diagnostics.notesPlaceholder')}
        style={ui.type.bodySmall}
        testID="report-issue-note"
      />
      <Text style={styles.quiet}>{t('diagnostics.privacyNotice')}</Text>
    </AppModalBody>
  );
}

function Details({ text }: { text: string }) {
  const { theme } = useUnistyles();
  const [open, setOpen] = useState(false);
  return (
    <View style={styles.group}>
      <PlainPressable
        aria-expanded={open}
        hitSlop={ui.space[2]}
        onPress={() => setOpen(!open)}
        style={styles.toggle}
      >
        <Text style={styles.quiet}>{t('humanError.details')}</Text>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={12} color={theme.colors.textSecondary} />
      </PlainPressable>
      {open && (
        <Text selectable style={styles.detail}>
          {text}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[3], paddingHorizontal: ui.space[6], paddingVertical: ui.space[3] },
  group: { gap: ui.space[2] },
  toggle: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: ui.space[1] },
  quiet: { ...ui.type.caption, color: theme.colors.textSecondary },
  detail: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
