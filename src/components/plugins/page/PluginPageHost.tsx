/** A page that a machine's plugin provides, in a dialog or within a screen. */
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
  /** Tells the page where it was opened. Its plugin gets these parameters with every call. */
  contextParams?: Readonly<Record<string, string>>;
  title?: string;
  /** Shows the page within the screen instead of in a dialog. */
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
