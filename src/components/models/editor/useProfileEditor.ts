/** The runner behind the profile editor. It keeps the edited state and saves it to the machine. */
import { useState } from 'react';
import { showToast } from '@/components/ui/toast/toast';
import { useAction } from '@/hooks/useAction';
import { useIsMounted } from '@/hooks/useIsMounted';
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import { MAX_COMPACTION_PERCENT, MIN_COMPACTION_PERCENT } from '@/sync/models/compactionThreshold';
import type { LlmProfile, LlmProfileInput } from '@/sync/models/llmProfile';
import { throwIfRefused, unwrapOrThrow } from '@/sync/ops/envelope';
import {
  type ModelDiscovery,
  machineChangeProfile,
  machineDeleteProfile,
  machineDiscoverModels,
  machineSaveProfile,
  machineSaveProfilesBatch,
} from '@/sync/ops/profiles';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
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

/**
 * The deletion passes this to `run` as its row, and `isBusy` asks for the same value, so
 * `isRemoving` can be told apart from the general `busy`.
 */
const REMOVAL = 'remove';

export type ProfileEditor = {
  state: ProfileEditorState;
  /**
   * Takes a function of the state, such as a call of `typeKey` or `chooseProvider`, so edits made
   * in quick succession build on each other.
   */
  edit: (change: (state: ProfileEditorState) => ProfileEditorState) => void;
  discover: () => void;
  save: () => void;
  /** Asks for a confirmation first. */
  remove: () => void;
  addTicked: () => void;
  close: () => void;
  busy: boolean;
  isRemoving: boolean;
};

export function useProfileEditor({
  machineId: openedFor,
  target,
  isDefault,
  kept,
  onClose,
}: {
  machineId: string;
  target: LlmProfile | 'new';
  /** Whether the user chose it as the machine's default. */
  isDefault: boolean;
  kept: KeptChoices;
  onClose: (kept: KeptChoices) => void;
}): ProfileEditor {
  // The profile and its key belong to the machine for which the editor was opened, even if the page shows
  // another one by now.
  const [machineId] = useState(openedFor);
  // The initialiser runs only on mount. A later change of `target` or `kept` doesn't reset the
  // draft, and a new profile keeps its random id across renders.
  const [state, setState] = useState(() => openProfileEditor(target, kept));
  const { run, busy, isBusy } = useAction();
  const isOpen = useIsMounted();
  // An action can end after the dialog is gone. `onClose` is then skipped and a toast reports the
  // result, unless `isTold` says that the caller reports it.
  const finish = (isTold = false) => {
    if (isOpen.current) onClose(keptChoices(state));
    else if (!isTold) showToast({ title: state.draft.name, message: t('i18nFinal.done') });
  };

  return {
    state,
    edit: setState,
    busy,
    isRemoving: isBusy(REMOVAL),
    close: () => onClose(keptChoices(state)),
    discover: () => {
      const request = discoveryRequest(state);
      if (!request) return setState((current) => showDiscovered(current, { notice: 'geminiDiscovery' }));
      // The request object doubles as a token: `endDiscovery` compares it by reference. If the
      // user types another key while waiting, `awaited` becomes null and the late answer changes
      // no models.
      setState((current) => beginDiscovery(current, request));
      void askForModels(machineId, request).then((outcome) =>
        setState((current) => endDiscovery(current, request, outcome)),
      );
    },
    save: () => {
      if (state.draft.name.trim() === '') return;
      // For an existing profile this is only an early check against the opened version;
      // `changedProfile` computes what is sent. Only a new profile is saved from `ready`.
      const ready = profileToSave(state);
      if ('problem' in ready) return Modal.alert(t('common.error'), problemText(ready.problem));
      const send = () =>
        state.isEditing
          ? machineChangeProfile(machineId, state.opened, (current) => changedProfile(state, current))
          : machineSaveProfile(machineId, ready.profile);
      void run(async () => unwrapOrThrow(await send(), t('profiles.failedToSave')), {
        onDone: () => finish(),
      });
    },
    remove: async () => {
      // The confirmation names the profile as it was opened, not by a name typed since but not
      // saved.
      const { id, name } = state.opened;
      const isSure = await Modal.confirm(
        t('profiles.delete.title'),
        askAbout(
          machineId,
          t(isDefault ? 'profiles.deleteDefault.message' : 'profiles.delete.message', { name }),
        ),
        { confirmText: t('profiles.delete.confirm'), destructive: true },
      );
      if (!isSure) return;
      const failure = t('profiles.failedToDelete');
      void run(async () => unwrapOrThrow(await machineDeleteProfile(machineId, id), failure), {
        row: REMOVAL,
        failureTitle: failure,
        onDone: () => finish(),
      });
    },
    addTicked: () => {
      // When the provider reports groups, nothing is ticked at first, so this is the state right
      // after such a discovery.
      if (state.discovery.tickedIds.size === 0) return;
      const add = async () => {
        const answer = await machineSaveProfilesBatch(machineId, profilesOfTickedModels(state));
        unwrapOrThrow(answer, t('profiles.failedToSave'));
        return answer;
      };
      void run(add, {
        onDone: ({ addedIds, skippedIds }) => {
          // Closes the editor before the alert opens, and passes true because the alert already
          // tells the result.
          finish(true);
          Modal.alert(
            '',
            t('settingsSweep.imported', { added: addedIds.length, skipped: skippedIds.length }),
          );
        },
      });
    },
  };
}

/**
 * Turns failures into an outcome instead of rejecting, because `discover` has no catch and
 * `isRunning` is reset only by `endDiscovery`.
 */
async function askForModels(machineId: string, request: ModelDiscovery): Promise<DiscoveryOutcome> {
  try {
    const answer = await machineDiscoverModels(machineId, request);
    // Thrown inside the try, so a refusal ends in the same catch as a failed call.
    throwIfRefused(answer, '');
    return answer;
  } catch (error) {
    const words = failureWords(error, '');
    return words ? { error: words } : { notice: 'fetchFailed' };
  }
}

/**
 * Merges the edits into `current`, so fields the user left alone keep the machine's values. It can
 * fail although the first check passed: if the path of an address was edited without a key, and
 * the machine's profile has since moved to another host without key text, the result is
 * `apiKeyRequired`.
 */
function changedProfile(state: ProfileEditorState, current: LlmProfileInput): LlmProfileInput {
  const ready = profileToSave(state, current);
  if ('problem' in ready) throw new Error(problemText(ready.problem));
  return ready.profile;
}

function problemText(problem: SaveProblem): string {
  switch (problem) {
    case 'compactionPercentInvalid':
      return t('common.labelled', {
        label: t('settingsSweep.compactionPercent'),
        value: t(`settingsSweep.${problem}`, { min: MIN_COMPACTION_PERCENT, max: MAX_COMPACTION_PERCENT }),
      });
    // Shares its text with the chat key's problem, so the label is what tells the user which
    // endpoint lacks a key.
    case 'compressKeyRequired':
      return t('common.labelled', {
        label: t('settingsSweep.legacyCompressEndpoint'),
        value: t('settingsSweep.apiKeyRequired'),
      });
    // The problem's name is also its text key, so a new `SaveProblem` needs a text of that name or
    // its own case.
    default:
      return t(`settingsSweep.${problem}`);
  }
}
