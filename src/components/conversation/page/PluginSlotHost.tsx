import { onDemand } from '@/components/ui/onDemand';
import type { HostPluginSlotPage } from '@/sync/hostPlugins/declared';

const PluginPageHost = onDemand(
  async () => (await import('@/components/plugins/page/PluginPageHost')).PluginPageHost,
);

/** Shows the page that a plugin has bound to a place of the conversation's header. Only web pages can be shown. */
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
  /** The persona that the page is about. */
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
