/** Lets the user choose the project whose tasks are shown. */
import { ChoiceButton } from '@/components/ui/popover/ChoiceButton';
import type { ProgressWorkspace } from '@/sync/personas/workspaces/progressWorkspaces';
import { ALL_PROJECTS, recordCount } from './workspaceTexts';

export function RepoFilter({
  repos,
  chosen,
  onChoose,
}: {
  repos: readonly ProgressWorkspace[];
  /** Null for all. */
  chosen: string | null;
  onChoose: (repoKey: string | null) => void;
}) {
  return (
    <ChoiceButton
      icon="folder-outline"
      label={repos.find(({ repoKey }) => repoKey === chosen)?.repoName ?? ALL_PROJECTS}
      choices={[
        { key: null, label: ALL_PROJECTS },
        ...repos.map((repo) => ({ key: repo.repoKey, label: `${repo.repoName} (${recordCount(repo)})` })),
      ]}
      chosen={chosen}
      onChoose={onChoose}
      testID="progress-repos"
    />
  );
}
