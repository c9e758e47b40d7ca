/**
 * An input for the share of the context window at which a conversation is summarised, with the resulting
 * number of tokens.
 */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import {
  type CompactionPercent,
  compactionTriggerTokens,
  DEFAULT_COMPACTION_PERCENT,
  MAX_COMPACTION_PERCENT,
  MIN_COMPACTION_PERCENT,
} from '@/sync/models/compactionThreshold';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { ui } from '@/theme/sizeTokens';
import { ProfileField } from '../ProfileField';

export function CompactionThresholdField({
  draft,
  inForce,
  onChange,
  windowTokens,
}: {
  draft: string;
  /** The value that the text stands for. */
  inForce: CompactionPercent;
  onChange: (draft: string) => void;
  windowTokens?: number;
}) {
  return (
    <View style={styles.block} testID="profile-compaction-field">
      <ProfileField
        label={t('settingsSweep.compactionPercent')}
        value={draft}
        onChangeText={onChange}
        placeholder={t('settingsSweep.compactionPercentPlaceholder', { value: DEFAULT_COMPACTION_PERCENT })}
        testID="profile-compaction-percent"
      />
      {inForce.ok ? (
        <Text style={styles.hint} testID="profile-compaction-hint">
          {triggerText(windowTokens, inForce.fraction)}
        </Text>
      ) : (
        <FailureText style={ui.type.caption} testID="profile-compaction-hint">
          {t('settingsSweep.compactionPercentInvalid', {
            min: MIN_COMPACTION_PERCENT,
            max: MAX_COMPACTION_PERCENT,
          })}
        </FailureText>
      )}
    </View>
  );
}

function triggerText(windowTokens: number | undefined, fraction: number | undefined): string {
  const configured = fraction ? Math.round(fraction * 10_000) / 100 : DEFAULT_COMPACTION_PERCENT;
  const percent = Math.min(configured, MAX_COMPACTION_PERCENT);
  const tokens = compactionTriggerTokens(windowTokens, fraction);
  if (tokens === null) return t('settingsSweep.compactionTriggerNoWindow', { percent });
  return t('settingsSweep.compactionTriggerAt', {
    tokens: formatNumber(tokens),
    window: formatNumber(windowTokens ?? 0),
    percent,
  });
}

const styles = StyleSheet.create((theme) => ({
  block: { gap: ui.space[1] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
