/** Asks for the share of the context window at which a conversation is summarised, and says what that comes to. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import {
  compactionTriggerTokens,
  DEFAULT_COMPACTION_PERCENT,
  MAX_COMPACTION_PERCENT,
  MIN_COMPACTION_PERCENT,
  parseCompactionPercent,
} from '@/sync/models/compactionThreshold';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ProfileField } from '../ProfileField';

const grouped = (tokens: number) => tokens.toLocaleString('en-US');

export function CompactionThresholdField({
  draft,
  onChange,
  windowTokens,
}: {
  draft: string;
  onChange: (draft: string) => void;
  windowTokens?: number;
}) {
  const parsed = parseCompactionPercent(draft);
  return (
    <View style={styles.block} testID="profile-compaction-field">
      <ProfileField
        label={t('settingsSweep.compactionPercent')}
        value={draft}
        onChangeText={onChange}
        placeholder={t('settingsSweep.compactionPercentPlaceholder', { value: DEFAULT_COMPACTION_PERCENT })}
        testID="profile-compaction-percent"
      />
      <Text style={[styles.hint, !parsed.ok && styles.problem]} testID="profile-compaction-hint">
        {parsed.ok
          ? triggerText(windowTokens, parsed.fraction)
          : t('settingsSweep.compactionPercentInvalid', {
              min: MIN_COMPACTION_PERCENT,
              max: MAX_COMPACTION_PERCENT,
            })}
      </Text>
    </View>
  );
}

function triggerText(windowTokens: number | undefined, fraction: number | undefined): string {
  const percent = fraction === undefined ? DEFAULT_COMPACTION_PERCENT : Math.round(fraction * 10_000) / 100;
  const tokens = compactionTriggerTokens(windowTokens, fraction);
  if (tokens === null) return t('settingsSweep.compactionTriggerNoWindow', { percent });
  return t('settingsSweep.compactionTriggerAt', {
    tokens: grouped(tokens),
    window: grouped(windowTokens ?? 0),
    percent,
  });
}

const styles = StyleSheet.create((theme) => ({
  block: { gap: ui.space[1] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  problem: { color: theme.colors.warningCritical },
}));
