/** One skill in the list. The row opens its details, and the switch turns it on and off. */
import { useUnistyles } from 'react-native-unistyles';
import { CatalogueRow } from '@/components/ui/CatalogueRow';
import { Icon } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';
import { Switch } from '@/components/ui/Switch';
import type { Skill } from '@/sync/ops/skills';
import { skillActions, skillGroupOf, skillStatusBadgeKeys } from '@/sync/skills/skillGroups';
import { t } from '@/text';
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
    <CatalogueRow
      icon={<SkillTile id={id} />}
      name={name}
      badges={
        <>
          {locked && <Icon name="lock-closed-outline" size={14} color={colors.textSecondary} />}
          {origin && <PillBadge label={origin} />}
          {badge && <PillBadge label={t(badge)} />}
        </>
      }
      text={description}
      textLines={1}
      state={locked && !!version && <PillBadge label={`v${version}`} />}
      end={
        !locked && (
          <Switch
            accessibilityLabel={name}
            value={essential || enabled}
            disabled={essential}
            onValueChange={onToggle}
            testID={`skill-enable-${id}`}
          />
        )
      }
      onPress={onPress}
      testID={`skill-${id}`}
    />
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
