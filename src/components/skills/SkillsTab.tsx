/** The skills of a machine in their groups, and the marketplace that has more. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CatalogueGrid } from '@/components/ui/CatalogueGrid';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { Section } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import type { Skill } from '@/sync/ops/skills';
import { enterpriseSkillsEnabled, groupSkills } from '@/sync/skills/skillGroups';
import { legacyBrowserSkills } from '@/sync/skills/skillHub';
import { skillLoadIssuesView, userSkillRoot } from '@/sync/skills/skillListViews';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { EnterpriseSkillsGroup } from './EnterpriseSkillsGroup';
import { LegacyBrowserSkillsNotice } from './LegacyBrowserSkillsNotice';
import { SkillCard } from './SkillCard';
import { SkillDetailModal } from './SkillDetailModal';
import { SkillHubSection } from './SkillHubSection';
import { SkillLoadIssues } from './SkillLoadIssues';
import { useSkillHub } from './useSkillHub';
import { useSkillList } from './useSkillList';

/** It is there from the page's first frame on, so that its lists load early and keep their state. */
export function SkillsTab({ machineId }: { machineId: string | undefined }) {
  const { list, skills, loading, error, reload, toggle, remove, isRemoving } = useSkillList(machineId);
  const hub = useSkillHub(machineId);
  const [opened, setOpened] = useState<{ machineId: string | undefined; skill: Skill } | null>(null);

  if (loading && skills.length === 0) return <CenteredNotice testID="load-waiting" />;

  const chosen = opened?.machineId === machineId ? opened?.skill : undefined;
  const open = skills.find(({ id }) => id === chosen?.id) ?? chosen;
  const { enterprise, plugin, installed, builtin } = groupSkills(skills);
  const legacy = legacyBrowserSkills(installed);
  const issues = skillLoadIssuesView(list);
  const userRoot = userSkillRoot(list);
  const cards = (group: readonly Skill[]) =>
    group.length > 0 && (
      <CatalogueGrid>
        {group.map((skill) => (
          <SkillCard
            key={skill.id}
            skill={skill}
            onToggle={(enabled) => toggle(skill, enabled)}
            onPress={() => setOpened({ machineId, skill })}
          />
        ))}
      </CatalogueGrid>
    );
  const removeOpen = async (skill: Skill) => {
    if (!(await remove(skill))) return;
    // The user may have opened another one meanwhile.
    setOpened((current) => (current?.skill.id === skill.id ? null : current));
    void hub.reload();
  };

  return (
    <View style={styles.tab}>
      {error && <LoadErrorState variant="banner" error={error} onRetry={reload} retrying={loading} />}
      {machineId && legacy.length > 0 && (
        <LegacyBrowserSkillsNotice machineId={machineId} skills={legacy} onDisabled={hub.reload} />
      )}
      {enterpriseSkillsEnabled() && (
        <EnterpriseSkillsGroup machineId={machineId} listed={list?.enterprise}>
          {cards(enterprise)}
        </EnterpriseSkillsGroup>
      )}
      {plugin.length > 0 && <Section title={t('skills.pluginSkills')}>{cards(plugin)}</Section>}
      {issues && <SkillLoadIssues issues={issues} />}
      {installed.length > 0 && (
        <Section title={t('skills.installed')}>
          {cards(installed)}
          {userRoot && (
            <Text selectable style={styles.root}>{`${t('skills.userRootLabel')} ${userRoot}`}</Text>
          )}
        </Section>
      )}
      {builtin.length > 0 && <Section title={t('skills.builtin')}>{cards(builtin)}</Section>}
      <SkillHubSection hub={hub} />
      {machineId && open && (
        <SkillDetailModal
          machineId={machineId}
          skill={open}
          onClose={() => setOpened(null)}
          onToggle={(enabled) => toggle(open, enabled)}
          onRemove={() => void removeOpen(open)}
          isRemoving={isRemoving(open)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  tab: { gap: ui.space[5] },
  root: { ...ui.type.caption, paddingHorizontal: ui.space[3], color: theme.colors.textSecondary },
}));
