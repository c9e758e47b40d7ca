import { openPromptDraft } from '@/components/conversation/prompts/promptDraft';
import type { Action, ActionOptions } from '@/hooks/useAction';
import type { ConnectorTemplate } from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';

/** A screen that connects and changes the connectors of one machine. */
export type ConnectorScreen = {
  machineId: string | undefined;
  /** One prompt or change of a connector at a time. Its rows are named by `busyRow`. */
  changes: Action;
  /** Tells that no conversation took a prompt, in place of the usual alert. */
  onNoDraft?: ActionOptions<unknown>['onFailure'];
};

export const busyRow = {
  /** Shown as busy in the list. */
  instance: (sourceId: string) => `instance:${sourceId}`,
  mount: (sourceId: string) => `mount:${sourceId}`,
};

/** Work for an agent. */
type AgentTask = {
  /** Shown as busy. */
  row: string;
  /** From `agentPurpose`. */
  purpose: string;
  /** An empty one opens nothing. */
  prompt: (machineId: string) => string | Promise<string>;
};

/** Tells the user above the composer what the prompt is for. */
export function agentPurpose(action: string, name: string): string {
  return t('common.labelled', { label: action, value: name });
}

/** Does nothing while another prompt is opened or a connector is changed. */
export function askAgent(
  { machineId, changes, onNoDraft }: ConnectorScreen,
  { row, purpose, prompt }: AgentTask,
): void {
  const open = async () => {
    // The public directory can be seen before the user has a machine.
    if (!machineId) throw new PresentationFailure('thread.noMachine');
    const words = await prompt(machineId);
    if (words) await openAgentDraft(machineId, words, purpose);
  };
  void changes.run(open, { row, onFailure: onNoDraft });
}

/**
 * Hands work that needs a platform's own tools to the agent: the prompt stands in a composer, and the user sends it. Run
 * it with the screen's `useAction`, which admits one at a time and tells when no conversation could take the prompt.
 */
export async function openAgentDraft(machineId: string, prompt: string, purpose: string): Promise<void> {
  const { kind } = await openPromptDraft({ machineId, prompt, purpose });
  if (kind === 'failed') throw new PresentationFailure('thread.noMachine');
}

/** Asks the agent to connect an account or a bot. */
export function accountPrompt({ pluginId = '', templateId, connectSkill }: ConnectorTemplate): string {
  return t('inbox.addAccountAgentPrompt', { pluginId, templateId, skill: connectSkill || pluginId });
}

/** Asks the agent to have the user choose where the connector is mounted. */
export function mountPrompt({ name, sourceId }: { name: string; sourceId: string }): string {
  // Names can come from a platform, and agents copy the command as it stands: within its quotes a shell would run these.
  const nameInCommand = name.replace(/[\\"$`]/g, '\\$&');
  return t('inbox.mountAskAgentPrompt', { name, nameInCommand, sourceId });
}
