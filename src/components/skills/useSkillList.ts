/** The skills of a machine, and what the user does with them. */
import { useEffect } from 'react';
import { runAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { Modal } from '@/modal/modalManager';
import { machineSetHostPluginEnabled } from '@/sync/hostPlugins/machinePlugins';
import { invalidateHostPluginQueryCache, onHostPluginsChanged } from '@/sync/hostPlugins/queryCache';
import { foldFailure, refusal } from '@/sync/ops/envelope';
import {
  invalidateSkillListLite,
  machineDeleteSkill,
  machineListSkillsLite,
  machineSetSkillEnabled,
  type Skill,
  type SkillList,
} from '@/sync/ops/skills';
import { skillActions } from '@/sync/skills/skillGroups';
import { t } from '@/text';
import { ABILITIES_LIST_TIMEOUT_MS, SWITCH_FAILED } from './usePluginList';

const SWITCHED_BY_USER = 'settings_toggle';

export type SkillListControl = {
  list: SkillList | undefined;
  skills: readonly Skill[];
  loading: boolean;
  reload: () => Promise<void>;
  toggle: (skill: Skill, enabled: boolean) => void;
  /** Asks first. Resolves with whether it is deleted, or the built-in one is back. */
  remove: (skill: Skill) => Promise<boolean>;
};

export function useSkillList(machineId: string | undefined): SkillListControl {
  const { data, loading, reload, update } = useKeyedLoad(
    machineId,
    (id) => {
      // Other screens may have asked a moment ago, and this one shows what has just been changed.
      invalidateSkillListLite(id);
      return machineListSkillsLite(id);
    },
    { deadlineMs: ABILITIES_LIST_TIMEOUT_MS },
  );

  // The skills of a plugin come, go and are switched with it.
  useEffect(
    () => (machineId ? onHostPluginsChanged(machineId, () => void reload()) : undefined),
    [machineId, reload],
  );

  const toggle = (skill: Skill, enabled: boolean) => {
    const { id, source, pluginId } = skill;
    const isOfPlugin = source === 'plugin';
    if (!machineId || !skillActions(skill).canToggle || (isOfPlugin && !pluginId)) return;
    const show = (shown: boolean) =>
      update((list) => ({
        ...list,
        skills: list.skills.map((other) => (other.id === id ? { ...other, enabled: shown } : other)),
      }));
    const failureTitle = isOfPlugin
      ? SWITCH_FAILED
      : t(enabled ? 'skills.enableFailedTitle' : 'skills.disableFailedTitle');
    void runAction(
      () =>
        isOfPlugin && pluginId
          ? machineSetHostPluginEnabled(machineId, pluginId, enabled)
          : machineSetSkillEnabled(machineId, id, enabled, SWITCHED_BY_USER),
      {
        // A change of plugins is told to all lists.
        onDone: () => (isOfPlugin ? undefined : reload()),
        onFailure: (_error, words) => {
          show(skill.enabled);
          if (isOfPlugin) invalidateHostPluginQueryCache(machineId);
          Modal.alert(failureTitle, words);
        },
      },
    );
    // Only now, since it asks again for a list that is under way: that one must not be from before the switch.
    show(enabled);
  };

  const remove = async (skill: Skill) => {
    if (!machineId || !skillActions(skill).canDelete || !(await confirmRemoval(skill))) return false;
    const answer = await foldFailure(() => machineDeleteSkill(machineId, skill.id), refusal);
    if (!answer.success) return false;
    await reload();
    return true;
  };

  return { list: data, skills: data?.skills ?? [], loading, reload, toggle, remove };
}

function confirmRemoval({ overridesBuiltin }: Skill): Promise<boolean> {
  return overridesBuiltin
    ? Modal.confirm(t('skills.restoreBuiltinConfirmTitle'), t('skills.restoreBuiltinConfirmMessage'), {
        confirmText: t('skills.restoreBuiltin'),
        destructive: true,
      })
    : Modal.confirm(t('skills.deleteConfirmTitle'), t('skills.deleteConfirmMessage'), {
        confirmText: t('common.delete'),
        destructive: true,
      });
}
