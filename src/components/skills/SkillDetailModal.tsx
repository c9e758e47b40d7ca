/** Everything about one skill, with its instructions and what the user may do with it. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { PillBadge } from '@/components/ui/PillBadge';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { insideDesktopHost } from '@/platform/desktopHost';
import { openWithOs } from '@/platform/openWithOs';
import { machineGetSkillDetails, type Skill } from '@/sync/ops/skills';
import { type SkillGroup, skillActions, skillGroupOf, skillStatusBadgeKeys } from '@/sync/skills/skillGroups';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SkillTile } from './SkillTile';

const WIDTH = 520;
const BODY_MAX_HEIGHT = 400;
const SCRIPTS = 'scripts';

const GROUP_KEYS: Record<SkillGroup, TextKey> = {
  enterprise: 'skills.enterpriseGroup',
  plugin: 'skills.pluginSkills',
  installed: 'skills.installed',
  builtin: 'skills.builtin',
};

export type SkillDetailModalProps = {
  machineId: string;
  /** The skill as it was listed, usually without its instructions. */
  skill: Skill;
  onClose: () => void;
  onToggle: (enabled: boolean) => void;
  onRemove: () => void;
  isRemoving?: boolean;
};

export function SkillDetailModal({
  machineId,
  skill: listed,
  onClose,
  onToggle,
  onRemove,
  isRemoving = false,
}: SkillDetailModalProps) {
  const details = useKeyedLoad(listed.instructions ? null : ([machineId, listed.id] as const), (key) =>
    machineGetSkillDetails(...key),
  );
  const { colors } = useUnistyles().theme;
  const isOwnMachine = useLocalMachineId() === machineId && insideDesktopHost();

  const skill = details.data ?? listed;
  const { id, name, description, version, hasScripts, path, instructions } = skill;
  const { locked, canDelete, canToggle } = skillActions(skill);
  const group = GROUP_KEYS[locked ? 'enterprise' : skillGroupOf(skill)];
  const pills = [
    hasScripts && SCRIPTS,
    version && `v${version}`,
    t(group),
    ...skillStatusBadgeKeys(skill).map((key) => t(key)),
  ].flatMap((pill) => pill || []);
  // The path leads to a folder on the skill's machine.
  const folder = isOwnMachine ? path : undefined;

  return (
    <AppModal visible onClose={onClose} variant="center" width={WIDTH} cardStyle={styles.card}>
      <AppModalHeader title={name} subtitle={description} onClose={onClose} />
      <View style={styles.pills} testID="skill-detail">
        <SkillTile id={id} />
        {pills.map((pill) => (
          <PillBadge key={pill} label={pill} />
        ))}
      </View>
      <AppModalBody style={styles.body} contentContainerStyle={styles.content}>
        {locked && (
          <View style={styles.note}>
            <Icon name="lock-closed-outline" size={16} color={colors.textSecondary} />
            <Text style={styles.noteText}>{t('skills.enterpriseLockedNote')}</Text>
          </View>
        )}
        {instructions ? (
          <Text selectable style={styles.instructions}>
            {instructions}
          </Text>
        ) : (
          details.loading && <ActivityIndicator size="small" />
        )}
      </AppModalBody>
      {(canDelete || folder || canToggle) && (
        <AppModalFooter>
          {canDelete && (
            <ModalButton
              variant="destructive"
              label={t(skill.overridesBuiltin ? 'skills.restoreBuiltin' : 'common.delete')}
              onPress={onRemove}
              loading={isRemoving}
              testID="skill-delete"
            />
          )}
          {folder && (
            <ModalButton
              label={t('i18nOther.openDirectory')}
              variant="secondary"
              // The desktop shows by itself what it cannot open.
              onPress={() => void openWithOs(folder).catch(() => {})}
              testID="skill-folder"
            />
          )}
          {canToggle && (
            <ModalButton
              label={t(switchKey(listed))}
              variant="secondary"
              onPress={() => onToggle(!listed.enabled)}
              testID="skill-toggle"
            />
          )}
        </AppModalFooter>
      )}
    </AppModal>
  );
}

function switchKey({ source, enabled }: Skill): TextKey {
  if (source === 'plugin') return enabled ? 'skills.disablePlugin' : 'skills.enablePlugin';
  return enabled ? 'skills.disable' : 'skills.enable';
}

const styles = StyleSheet.create((theme) => ({
  card: { maxHeight: '85%' },
  pills: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[6],
    paddingTop: ui.space[4],
  },
  body: { maxHeight: BODY_MAX_HEIGHT },
  content: { gap: ui.space[3], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  note: { flexDirection: 'row', gap: ui.space[2] },
  noteText: { ...ui.type.bodySmall, flex: 1, color: theme.colors.textSecondary },
  instructions: { ...ui.type.body, color: theme.colors.text },
}));
