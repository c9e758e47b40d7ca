/** Keeps what is typed into the profile editor, and carries it to the machine. */
import { useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { MAX_COMPACTION_PERCENT, MIN_COMPACTION_PERCENT } from '@/sync/models/compactionThreshold';
import type { LlmProfile } from '@/sync/models/llmProfile';
import { throwIfRefused, unwrapOrThrow } from '@/sync/ops/envelope';
import {
  type ModelDiscovery,
  machineDiscoverModels,
  machineSaveProfile,
  machineSaveProfilesBatch,
} from '@/sync/ops/profiles';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import {
  beginDiscovery,
  type DiscoveryOutcome,
  discoveryRequest,
  endDiscovery,
  type KeptChoices,
  keptChoices,
  openProfileEditor,
  type ProfileEditorState,
  profilesOfTickedModels,
  profileToSave,
  type SaveProblem,
  showDiscovered,
} from './profileDraft';

export type ProfileEditor = {
  state: ProfileEditorState;
  edit: (change: (state: ProfileEditorState) => ProfileEditorState) => void;
  discover: () => void;
  save: () => void;
  addTicked: () => void;
  close: () => void;
  busy: boolean;
};

export function useProfileEditor({
  machineId: openedFor,
  target,
  kept,
  reload,
  onClose,
}: {
  machineId: string;
  target: LlmProfile | 'new';
  kept: KeptChoices;
  reload: () => Promise<unknown>;
  onClose: (kept: KeptChoices) => void;
}): ProfileEditor {
  // The profile and its key belong to the machine for which the editor was opened, whichever is shown by now.
  const [machineId] = useState(openedFor);
  const [state, setState] = useState(() => openProfileEditor(target, kept));
  const { run, busy } = useAction();
  const close = () => onClose(keptChoices(state));

  return {
    state,
    edit: setState,
    busy,
    close: () => {
      if (!busy) close();
    },
    discover: () => {
      const request = discoveryRequest(state);
      if (!request) return setState((held) => showDiscovered(held, { notice: 'geminiDiscovery' }));
      setState((held) => beginDiscovery(held, request));
      void askForModels(machineId, request).then((outcome) =>
        setState((held) => endDiscovery(held, request, outcome)),
      );
    },
    save: () => {
      if (state.draft.name.trim() === '') return;
      const ready = profileToSave(state);
      if ('problem' in ready) return Modal.alert(t('common.error'), problemText(ready.problem));
      void run(
        async () =>
          unwrapOrThrow(await machineSaveProfile(machineId, ready.profile), t('profiles.failedToSave')),
        {
          onDone: () => {
            close();
            void reload();
          },
        },
      );
    },
    addTicked: () => {
      const add = async () => {
        const answer = await machineSaveProfilesBatch(machineId, profilesOfTickedModels(state));
        unwrapOrThrow(answer, t('profiles.failedToSave'));
        return answer;
      };
      void run(add, {
        onDone: async ({ addedIds, skippedIds }) => {
          close();
          await reload();
          Modal.alert(
            '',
            t('settingsSweep.imported', { added: addedIds.length, skipped: skippedIds.length }),
          );
        },
      });
    },
  };
}

async function askForModels(machineId: string, request: ModelDiscovery): Promise<DiscoveryOutcome> {
  try {
    const answer = await machineDiscoverModels(machineId, request);
    throwIfRefused(answer, '');
    return answer;
  } catch (error) {
    const words = failureText(error, '');
    return words ? { error: words } : { notice: 'fetchFailed' };
  }
}

function problemText(problem: SaveProblem): string {
  return problem === 'compactionPercentInvalid'
    ? t(`settingsSweep.${problem}`, { min: MIN_COMPACTION_PERCENT, max: MAX_COMPACTION_PERCENT })
    : t(`settingsSweep.${problem}`);
}
