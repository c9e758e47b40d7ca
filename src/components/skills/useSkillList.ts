import { runAction, useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { Modal } from '@/modal/modalManager';
import { machineSetHostPluginEnabled } from '@/sync/hostPlugins/machinePlugins';
import { hostPluginLists, invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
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
import { refusalError } from '@/utils/rpcError';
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
  /** Asks first. Resolves with whether it is deleted, or the built-in one is back. */
  remove: (skill: Skill) => Promise<boolean>;
  isRemoving: (skill: Skill) => boolean;
};

export function useSkillList(machineId: string | undefined): SkillListControl {
  const { data, loading, error, reload, update } = useKeyedLoad(
    machineId,
    async (id) => {
      // Other screens may have asked a moment ago, and this one shows what has just been changed.
      invalidateSkillListLite(id);
      const list = await machineListSkillsLite(id);
      // The skills that are known stay.
      if (list.error && list.skills.length === 0) throw refusalError(list.error);
      return list;
    },
    { deadlineMs: ABILITIES_LIST_TIMEOUT_MS },
  );

  // The skills of a plugin come, go and are switched with it.
  useReaderChanges(hostPluginLists, machineId, reload);

  const switches = usePressedSwitches(machineId);
  const toggle = async (skill: Skill, enabled: boolean) => {
    const { id, source, pluginId } = skill;
    const isOfPlugin = source === 'plugin';
    if (!machineId || !skillActions(skill).canToggle || (isOfPlugin && !pluginId)) return;
    const release = switches.press(id, enabled);
    const isDone = await runAction(
      () =>
        isOfPlugin && pluginId
          ? machineSetHostPluginEnabled(machineId, pluginId, enabled)
          : machineSetSkillEnabled(machineId, id, enabled, SWITCHED_BY_USER),
      {
        failureTitle: isOfPlugin
          ? SWITCH_FAILED
          : t(enabled ? 'skills.enableFailedTitle' : 'skills.disableFailedTitle'),
      },
    );
    if (isDone) {
      update((list) => ({
        ...list,
        skills: list.skills.map((other) => (other.id === id ? { ...other, enabled } : other)),
      }));
      // A change of plugins is told to all lists.
      if (!isOfPlugin) void reload();
    } else if (isOfPlugin) {
      invalidateHostPluginQueryCache(machineId);
    }
    release();
  };

  const removals = useAction({ key: machineId, parallelRows: true });
  const remove = async (skill: Skill) => {
    if (!machineId || !skillActions(skill).canDelete || !(await confirmRemoval(skill))) return false;
    const isDone = await removals.run(() => machineDeleteSkill(machineId, skill.id), {
      row: skill.id,
      failureTitle: t('skills.deleteFailed'),
    });
    if (!isDone) return false;
    // The list may be slow. It also brings back the built-in skill that this one replaced.
    update((list) => ({ ...list, skills: list.skills.filter(({ id }) => id !== skill.id) }));
    void reload();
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
