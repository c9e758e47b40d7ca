import { SKILL_SOURCES, sourceGroups } from '@/components/skills/sourceGroups';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import type { Skill } from '@/sync/ops/skills';
import { t } from '@/text';
import { EmptyPicker, PickerDialog, SourceGroupList } from './PickerDialog';

const SIZE = { width: 400, height: 600, listHeight: 430 };

/** Lists the skills of a machine. With `onSelect`, the user can pick one. */
export function SkillListModal({
  skills,
  onSelect,
  onClose,
}: {
  skills: readonly Skill[];
  onSelect?: (skill: Skill) => void;
  onClose: () => void;
}) {
  const pick = (skill: Skill) => {
    onSelect?.(skill);
    onClose();
  };
  return (
    <PickerDialog
      title={t('skills.title')}
      subtitle={t('skills.subtitle')}
      onClose={onClose}
      size={SIZE}
      buttons={<ModalButton label={t('common.ok')} onPress={onClose} />}
      testID="skill-list"
    >
      {skills.length === 0 && (
        <EmptyPicker icon="extension-puzzle-outline">{t('skills.noSkills')}</EmptyPicker>
      )}
      <SourceGroupList
        groups={sourceGroups(skills, SKILL_SOURCES)}
        icon="extension-puzzle-outline"
        detailOf={({ version }) => version && `v${version}`}
        onSelect={onSelect && pick}
      />
    </PickerDialog>
  );
}
