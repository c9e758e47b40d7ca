import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { getStarterSuggestionPluginSetupIssue } from './pluginSetup';

const HostPluginSetupModal = onDemand(
  async () => (await import('./HostPluginSetupModal')).HostPluginSetupModal,
);

/** Whether the plugin of the suggestion has to be set up first. Then the dialog for it is open, and calls back when it is done. */
export function showStarterSuggestionPluginSetup(
  suggestion: { pluginId?: string },
  plugins: readonly HostPlugin[],
  machineId: string,
  onPluginReady: () => void,
): boolean {
  const issue = getStarterSuggestionPluginSetupIssue(suggestion, plugins);
  if (issue) Modal.show({ component: HostPluginSetupModal, props: { ...issue, machineId, onPluginReady } });
  return issue !== null;
}
