/** One skill in the list. The card opens its details, and the switch turns it on and off. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Surface } from '@/components/ui/Surface';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import type { Skill } from '@/sync/ops/skills';
import { skillActions, skillGroupOf, skillStatusBadgeKeys } from '@/sync/skills/skillGroups';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SkillTile } from './SkillTile';

const OWN_SKILL = 'Norvo';

export type SkillCardProps = { skill: Skill; onToggle: (enabled: boolean) => void; onPress: () => void };

export function SkillCard({ skill, onToggle, onPress }: SkillCardProps) {
  const { colors } = useUnistyles().theme;
  const { id, name, description, version, essential = false, enabled } = skill;
  const { locked } = skillActions(skill);
  const origin = originOf(skill, locked);
  const [badge] = skillStatusBadgeKeys(skill);
  return (
    <Surface tone="grouped" padding={0} style={styles.card} testID={`skill-${id}`}>
      {/* It lies below the rest, since a button must not hold a switch. */}
      <PlainPressable
        feedback="fill"
        accessibilityLabel={name}
        onPress={onPress}
        style={[StyleSheet.absoluteFill, styles.press]}
      />
      <View style={styles.about}>
        <SkillTile id={id} />
        <View style={styles.words}>
          <View style={styles.title}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            {locked && <Icon name="lock-closed-outline" size={14} color={colors.textSecondary} />}
            {origin && <PillBadge label={origin} />}
            {badge && <PillBadge label={t(badge)} />}
          </View>
          <Text numberOfLines={1} style={styles.description}>
            {description}
          </Text>
        </View>
      </View>
      {locked ? (
        !!version && <Text style={styles.version}>{`v${version}`}</Text>
      ) : (
        <Switch
          accessibilityLabel={name}
          value={essential || enabled}
          disabled={essential}
          onValueChange={onToggle}
          testID={`skill-enable-${id}`}
        />
      )}
    </Surface>
  );
}

function originOf(skill: Skill, locked: boolean): string | null {
  if (locked) return null;
  switch (skillGroupOf(skill)) {
    case 'builtin':
      return null;
    case 'plugin':
      return t('skills.tabPlugins');
    default:
      return OWN_SKILL;
  }
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    flexGrow: 1,
    minHeight: 72,
    padding: ui.space[3],
  },
  press: { borderRadius: ui.radius.card },
  about: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minWidth: 0,
    pointerEvents: 'none',
  },
  words: { flex: 1, minWidth: 0 },
  // Badges that would squeeze the name go below it.
  title: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    rowGap: ui.space[1],
  },
  name: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  description: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  version: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
