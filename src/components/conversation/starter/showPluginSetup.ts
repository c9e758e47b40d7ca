import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { getStarterSuggestionPluginSetupIssue } from './pluginSetup';

const HostPluginSetupModal = onDemand(
  async () => (await import('./HostPluginSetupModal')).HostPluginSetupModal,
);

/**
 * Opens the setup if the suggestion's plugin isn't ready, and returns whether it did. `onPluginReady` is called after
 * the setup.
 */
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
