/** A page that a plugin of a machine draws, in a dialog or within a screen. */
import { PluginPageHostNative } from './PluginPageHostNative';
import { PublicPluginPage } from './PublicPluginPage';

export type PluginPageHostProps = {
  visible: boolean;
  onClose: () => void;
  machineId: string;
  pluginId: string;
  page?: string;
  /** The conversation to which the page is bound. */
  ownerSessionId?: string;
  /** The plugin's methods that the page may call. */
  allowedMethods: readonly string[];
  /** What the page learns of the place that it is opened from. Its plugin gets it with every call. */
  contextParams?: Readonly<Record<string, string>>;
  title?: string;
  /** Part of the screen instead of a dialog. */
  embedded?: boolean;
  /** Shows the plugin's public page about this conversation, which the user has to allow first. */
  publicSessionId?: string;
};

export function PluginPageHost({ publicSessionId, ...props }: PluginPageHostProps) {
  if (publicSessionId === undefined) return <PluginPageHostNative {...props} />;
  const { visible, machineId, pluginId, page = 'index' } = props;
  if (!visible) return null;
  return (
    <PublicPluginPage machineId={machineId} pluginId={pluginId} pageId={page} sessionId={publicSessionId} />
  );
}
