import { onDemand } from '@/components/ui/onDemand';
import type { HostPluginSlotPage } from '@/sync/hostPlugins/declared';

const PluginPageHost = onDemand(
  async () => (await import('@/components/plugins/page/PluginPageHost')).PluginPageHost,
);

/** Shows a plugin's page for a slot in the conversation's header. Only web pages are supported. */
export function PluginSlotHost({
  bound,
  visible,
  onClose,
  machineId,
  ownerId,
  ownerSessionId,
  projectDir,
}: {
  bound: HostPluginSlotPage | null;
  visible: boolean;
  onClose: () => void;
  machineId: string;
  /** The persona to which the page belongs. */
  ownerId?: string;
  ownerSessionId?: string;
  projectDir?: string;
}) {
  if (!visible || bound?.page.mobile?.container !== 'rn-webview') return null;
  const { pluginId, page } = bound;
  return (
    <PluginPageHost
      visible
      onClose={onClose}
      machineId={machineId}
      pluginId={pluginId}
      page={page.id}
      ownerSessionId={ownerSessionId}
      allowedMethods={page.rpc}
      contextParams={{
        ...(ownerId && { profile_id: ownerId }),
        ...(projectDir && { project_dir: projectDir }),
      }}
      title={page.title}
    />
  );
}
