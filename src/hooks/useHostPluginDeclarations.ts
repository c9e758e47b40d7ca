/** The app does not read yet what a machine's plugins declare: every machine counts as one without plugins. */

export type HostPluginMessageAction = {
  pluginId: string;
  id: string;
  /** The plugin's method that carries the action out. */
  rpc: string;
  title: string;
  icon?: string;
  successIcon?: string;
};

const NO_ACTIONS: readonly HostPluginMessageAction[] = [];

export function useHostPluginMessageActions(
  _machineId: string | null,
  _workdir?: string,
): readonly HostPluginMessageAction[] {
  return NO_ACTIONS;
}
