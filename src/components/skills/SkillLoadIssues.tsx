/** Names the folders of skills that the machine could not read, and how to mend them. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import type { SkillLoadIssuesView } from '@/sync/skills/skillListViews';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export function SkillLoadIssues({ issues: { total, rows, omitted } }: { issues: SkillLoadIssuesView }) {
  const { colors } = useUnistyles().theme;
  return (
    <Surface tone="grouped" style={styles.card} testID="skill-load-issues">
      <View style={styles.title}>
        <Icon name="warning-outline" size={18} color={colors.textDestructive} />
        <Text style={styles.titleText}>{t('skills.loadErrorsTitle', { count: total })}</Text>
      </View>
      {rows.map(({ dir, error }) => (
        <View key={dir}>
          <Text selectable numberOfLines={2} style={styles.folder}>
            {dir}
          </Text>
          <Text selectable numberOfLines={3} style={styles.words}>
            {error}
          </Text>
        </View>
      ))}
      {omitted > 0 && <Text style={styles.words}>{t('skills.loadErrorsMore', { count: omitted })}</Text>}
      <Text style={styles.words}>{t('skills.loadErrorsHint')}</Text>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[3], borderColor: theme.colors.textDestructive },
  title: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  titleText: { ...ui.type.body, ...semiBoldText(), flex: 1, color: theme.colors.text },
  folder: { ...ui.type.label, ...Typography.mono(), color: theme.colors.text },
  words: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
