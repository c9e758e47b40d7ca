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

/** A page that a plugin draws, bound to a place in the app. */
export type HostPluginSlotPage = {
  pluginId: string;
  page: {
    id: string;
    title: string;
    /** The plugin's methods that the page may call. */
    rpc: readonly string[];
    /** How phones and the desktop show it. */
    mobile?: { container: string };
    desktop?: { container: string };
  };
};

export function useHostPluginPageForSlot(
  _machineId: string | null | undefined,
  _slot: string,
  _workdir?: string,
): HostPluginSlotPage | null {
  return null;
}
