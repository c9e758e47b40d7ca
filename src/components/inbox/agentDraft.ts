import { openPromptDraft } from '@/components/drafts/promptDraft';
import { type IsStillHere, notePlace } from '@/components/navigation/notePlace';
import type { Action, ActionOptions } from '@/hooks/useAction';
import type { ConnectorTemplate } from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';

/** A screen that connects and changes the connectors of one machine. */
export type ConnectorScreen = {
  machineId: string | undefined;
  /** Runs one prompt or one change of a connector at a time. `busyRow` names its rows. */
  changes: Action;
  /** Reports that no conversation took a prompt, in place of the usual alert. */
  onNoDraft?: ActionOptions<unknown>['onFailure'];
};

export const busyRow = {
  /** The list shows this row as busy. */
  instance: (sourceId: string) => `instance:${sourceId}`,
  mount: (sourceId: string) => `mount:${sourceId}`,
};

/** A task for an agent. */
type AgentTask = {
  /** The row that shows as busy meanwhile. */
  row: string;
  /** An empty prompt opens nothing. */
  prompt: (machineId: string) => string | Promise<string>;
};

/** Opens a prompt for the agent. Does nothing while another one is being opened or a connector is being changed. */
export function askAgent(
  { machineId, changes, onNoDraft }: ConnectorScreen,
  { row, prompt }: AgentTask,
): void {
  const open = async () => {
    // The public directory shows before the user has a machine.
    if (!machineId) throw new PresentationFailure('thread.noMachine');
    const isHere = notePlace();
    const words = await prompt(machineId);
    if (words) await openAgentDraft(machineId, words, isHere);
  };
  void changes.run(open, { row, onFailure: onNoDraft });
}

/**
 * Hands the agent a task that needs a platform's own tools: the prompt opens in a composer, and the user sends it. Run
 * this with the screen's `useAction`, which runs one task at a time and shows an error if no conversation could take
 * the prompt.
 */
export async function openAgentDraft(machineId: string, prompt: string, isHere?: IsStillHere): Promise<void> {
  const { kind } = await openPromptDraft({ machineId, prompt, isHere });
  if (kind === 'failed') throw new PresentationFailure('thread.noMachine');
}

/** Asks the agent to connect an account or a bot. */
export function accountPrompt({ pluginId = '', templateId, connectSkill }: ConnectorTemplate): string {
  return t('inbox.addAccountAgentPrompt', { pluginId, templateId, skill: connectSkill || pluginId });
}

/** Asks the agent to have the user choose where the connector is mounted. */
export function mountPrompt({ name, sourceId }: { name: string; sourceId: string }): string {
  // Names can come from a platform, and agents copy the command as it is: a shell would interpret these characters
  // within its quotes.
  const nameInCommand = name.replace(/[\\"$`]/g, '\\$&');
  return t('inbox.mountAskAgentPrompt', { name, nameInCommand, sourceId });
}
