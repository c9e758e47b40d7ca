export type PluginPageHostProps = {
  visible: boolean;
  onClose: () => void;
  machineId: string;
  pluginId: string;
  page?: string;
  ownerSessionId?: string;
  /** The plugin's methods that the page may call. */
  allowedMethods: readonly string[];
  /** What the page learns of the place that it is opened from. */
  contextParams: Readonly<Record<string, string>>;
  title?: string;
};

/**
 * A page that a plugin of a machine draws, in a dialog.
 * STAND-IN: the app doesn't load such pages yet, and reads of no plugin that has one.
 */
export function PluginPageHost(_props: PluginPageHostProps) {
  return null;
}
