/** The marketplace from which a machine gets skills: what it recommends, what is found there, and installing it. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useAction } from '@/hooks/useAction';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal/modalManager';
import { withTimeout } from '@/net/withTimeout';
import { askAbout } from '@/sync/machines/machineInWords';
import {
  type HubSkill,
  machineSkillhubFeatured,
  machineSkillhubInstall,
  machineSkillhubSearch,
} from '@/sync/ops/skills';
import { createHubSearch, type HubSearchState } from '@/sync/skills/hubSearch';
import { isSkillConflict } from '@/sync/skills/skillHub';
import { t } from '@/text';
import { refusalOf } from '@/utils/refusalOf';

const SKILLHUB_TIMEOUT_MS = 8_000;
const INSTALL_FAILED = 'Install Failed';

export type SkillHub = {
  search: HubSearchState;
  /** The skills that show while there is no search. */
  featured: readonly HubSkill[];
  loading: boolean;
  /** Why the recommendations are missing. */
  error: Error | null;
  type: (text: string) => void;
  submit: () => void;
  reload: () => Promise<void>;
  install: (entry: HubSkill) => void;
  isInstalling: (entry: HubSkill) => boolean;
};

export function useSkillHub(machineId: string | undefined): SkillHub {
  const featured = useKeyedLoad(machineId, (id) => machineSkillhubFeatured(id), {
    deadlineMs: SKILLHUB_TIMEOUT_MS,
  });

  const search = useKeyedInstance(machineId, () =>
    createHubSearch(machineId ? (query) => findSkills(machineId, query) : null),
  );
  useEffect(() => search.stop, [search]);
  useMachineReturn(machineId, search.submit);

  // Only one skill is installed at a time.
  const installs = useAction({ key: machineId });
  const install = ({ slug, name }: HubSkill) => {
    if (!machineId) return;
    void installs.run(() => installOrAsk(machineId, slug, name), {
      row: slug,
      failureTitle: INSTALL_FAILED,
      onDone: (answer) => {
        if (answer === null) return;
        const mark = (entries: readonly HubSkill[]) =>
          entries.map((entry) =>
            entry.slug === slug ? { ...entry, installed: true, updateAvailable: false } : entry,
          );
        featured.update((list) => ({ ...list, skills: mark(list.skills) }));
        search.update(mark);
      },
    });
  };

  return {
    search: useStore(search.store),
    featured: featured.error ? [] : (featured.data?.skills ?? []),
    loading: featured.loading,
    error: featured.error,
    type: search.type,
    submit: search.submit,
    reload: () => {
      // Search results, too, say whether a skill is installed.
      search.submit();
      return featured.reload();
    },
    install,
    isInstalling: ({ slug }) => installs.isBusy(slug),
  };
}

async function findSkills(machineId: string, query: string) {
  const request = machineSkillhubSearch(machineId, query);
  const answer = await withTimeout(request, SKILLHUB_TIMEOUT_MS, 'skillhub-search');
  const refusal = refusalOf(answer);
  if (refusal) throw refusal;
  return answer.skills;
}

/** Resolves with null if the user keeps the skill that would have been replaced. */
async function installOrAsk(machineId: string, slug: string, name: string) {
  const answer = await machineSkillhubInstall(machineId, slug, name);
  if (!isSkillConflict(answer)) return answer;
  const isReplaced = await Modal.confirm(
    t('skills.replaceSkillTitle'),
    askAbout(machineId, t('skills.replaceSkillMessage', { error: answer.error ?? '' })),
    { confirmText: t('skills.replaceSkillAction'), destructive: true },
  );
  return isReplaced ? machineSkillhubInstall(machineId, slug, name, 'replace') : null;
}
