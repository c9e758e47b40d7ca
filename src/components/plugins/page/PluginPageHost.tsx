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

/** STAND-IN: until the app can load the pages of plugins, what opens one stays out of sight. */
export const SHOWS_PLUGIN_PAGES: boolean = false;

/** A page that a plugin of a machine draws, in a dialog. */
export function PluginPageHost(_props: PluginPageHostProps) {
  return null;
}
