import { memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import {
  classifyHumanError,
  HUMAN_ERROR_ACTION,
  type HumanErrorKind,
  headlineFor,
  tenantPoolExhaustedText,
} from './humanError';

export type HumanErrorNoticeProps = {
  raw?: string | null;
  kind?: HumanErrorKind;
  /** The name of the task or thread that failed. */
  title?: string | null;
  /** Offers the raw text behind a toggle. */
  showDetails?: boolean;
  onReportIssue?: () => void;
  onSwitchModel?: () => void;
};

/** A failure as one plain sentence, with what can be done about it. */
export const HumanErrorNotice = memo(function HumanErrorNotice({
  raw,
  kind: givenKind,
  title,
  showDetails = false,
  onReportIssue,
  onSwitchModel,
}: HumanErrorNoticeProps) {
  const [open, setOpen] = useState(false);
  const kind = givenKind ?? classifyHumanError(raw);
  const sentence =
    (kind === 'tenantPoolExhausted' && tenantPoolExhaustedText(raw)) || headlineFor(kind, title);
  const switchModel = HUMAN_ERROR_ACTION[kind] === 'switchModel' ? onSwitchModel : undefined;
  const reportIssue = HUMAN_ERROR_ACTION[kind] === 'reportIssue' ? onReportIssue : undefined;
  const hasDetails = showDetails && Boolean(raw);

  return (
    <View style={styles.notice} testID="human-error">
      <Text style={styles.sentence}>{sentence}</Text>
      {(switchModel || reportIssue || hasDetails) && (
        <View style={styles.actions}>
          {switchModel && (
            <Pill icon="swap-horizontal-outline" label={t('humanError.switchModel')} onPress={switchModel} />
          )}
          {reportIssue && (
            <Pill icon="bug-outline" label={t('humanError.reportIssue')} onPress={reportIssue} />
          )}
          {hasDetails && (
            <PlainPressable aria-expanded={open} onPress={() => setOpen(!open)} style={styles.toggle}>
              <Text style={styles.toggleLabel}>{`${t('humanError.details')} ${open ? '▴' : '▾'}`}</Text>
            </PlainPressable>
          )}
        </View>
      )}
      {hasDetails && open && (
        <Text selectable style={styles.raw}>
          {raw}
        </Text>
      )}
    </View>
  );
});

function Pill({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  const { theme } = useUnistyles();
  return (
    <PlainPressable onPress={() => onPress()} feedback="fill" style={styles.pill}>
      <Icon name={icon} size={ui.type.label.fontSize} color={theme.colors.text} />
      <Text style={styles.pillLabel}>{label}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  notice: { gap: ui.space[2] },
  sentence: { ...ui.type.body, color: theme.colors.text },
  actions: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.overlay.glassBorder,
  },
  pillLabel: { ...ui.type.label, color: theme.colors.text },
  toggle: { minHeight: ui.control.compact, justifyContent: 'center', paddingHorizontal: ui.space[1] },
  toggleLabel: { ...ui.type.label, color: theme.colors.textSecondary },
  raw: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
