import { useEffect } from 'react';
import { runAction, useAction } from '@/hooks/useAction';
import { useMachineReader } from '@/loading/useMachineReader';
import { Modal } from '@/modal/modalManager';
import { machineSetHostPluginEnabled } from '@/sync/hostPlugins/machinePlugins';
import { invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
import { askAbout } from '@/sync/machines/machineInWords';
import {
  machineDeleteSkill,
  machineSetSkillEnabled,
  type Skill,
  type SkillList,
  skillLists,
} from '@/sync/ops/skills';
import { skillActions } from '@/sync/skills/skillGroups';
import { t } from '@/text';
import { ABILITIES_LIST_TIMEOUT_MS, SWITCH_FAILED } from './usePluginList';
import { usePressedSwitches } from './usePressedSwitches';

const SWITCHED_BY_USER = 'settings_toggle';

export type SkillListControl = {
  list: SkillList | undefined;
  skills: readonly Skill[];
  loading: boolean;
  /** Why the latest load failed. */
  error: Error | null;
  reload: () => Promise<void>;
  toggle: (skill: Skill, enabled: boolean) => void;
  /** Asks the user first. Resolves with whether the skill was deleted, or its built-in version restored. */
  remove: (skill: Skill) => Promise<boolean>;
  isRemoving: (skill: Skill) => boolean;
};

export function useSkillList(machineId: string | undefined): SkillListControl {
  // An agent may have changed something since the latest answers. This comes before the loads of the skills and of the
  // page's plugins, which then ask anew.
  useEffect(() => {
    if (machineId) invalidateHostPluginQueryCache(machineId);
  }, [machineId]);
  const { data, loading, error, reload, update } = useMachineReader(skillLists, machineId, {
    deadlineMs: ABILITIES_LIST_TIMEOUT_MS,
  });

  const switches = usePressedSwitches(machineId);
  const toggle = async (skill: Skill, enabled: boolean) => {
    const { id, source, pluginId } = skill;
    const isOfPlugin = source === 'plugin';
    if (!machineId || !skillActions(skill).canToggle || (isOfPlugin && !pluginId)) return;
    const release = switches.press(id, enabled);
    const change = () =>
      isOfPlugin && pluginId
        ? machineSetHostPluginEnabled(machineId, pluginId, enabled)
        : machineSetSkillEnabled(machineId, id, enabled, SWITCHED_BY_USER);
    const isDone = await switches.inTurn(id, () =>
      runAction(change, {
        failureTitle: isOfPlugin
          ? SWITCH_FAILED
          : t(enabled ? 'skills.enableFailedTitle' : 'skills.disableFailedTitle'),
      }),
    );
    if (isDone) {
      update((list) => ({
        ...list,
        skills: list.skills.map((other) => (other.id === id ? { ...other, enabled } : other)),
      }));
    }
    release();
  };

  const removals = useAction({ key: machineId, parallelRows: true });
  const remove = async (skill: Skill) => {
    if (!machineId || !skillActions(skill).canDelete || !(await confirmRemoval(machineId, skill)))
      return false;
    const isDone = await removals.run(() => machineDeleteSkill(machineId, skill.id), {
      row: skill.id,
      failureTitle: t('skills.deleteFailed'),
    });
    if (!isDone) return false;
    // The list may be slow. It also brings back the built-in skill that this one replaced.
    update((list) => ({ ...list, skills: list.skills.filter(({ id }) => id !== skill.id) }));
    return true;
  };

  return {
    list: data,
    skills: (data?.skills ?? []).map((skill) => ({
      ...skill,
      enabled: switches.pressedTo(skill.id) ?? skill.enabled,
    })),
    loading,
    error,
    reload,
    toggle: (skill, enabled) => void toggle(skill, enabled),
    remove,
    isRemoving: ({ id }) => removals.isBusy(id),
  };
}

function confirmRemoval(machineId: string, { overridesBuiltin }: Skill): Promise<boolean> {
  const question = askAbout(
    machineId,
    t(overridesBuiltin ? 'skills.restoreBuiltinConfirmMessage' : 'skills.deleteConfirmMessage'),
  );
  return overridesBuiltin
    ? Modal.confirm(t('skills.restoreBuiltinConfirmTitle'), question, {
        confirmText: t('skills.restoreBuiltin'),
        destructive: true,
      })
    : Modal.confirm(t('skills.deleteConfirmTitle'), question, {
        confirmText: t('common.delete'),
        destructive: true,
      });
}
