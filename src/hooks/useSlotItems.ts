/** The app reads no slot entries yet, neither of plugins nor of the user: every slot is empty. */

type SlotEntry = {
  id: string;
  title: string;
  icon?: string;
  target: { kind: 'rpc'; rpc: string } | { kind: 'page' | 'url' };
};

export type SlotItem = { key: string; entry: SlotEntry } & (
  | { source: 'plugin'; pluginId: string }
  | { source: 'user'; slug: string }
);

const NO_ITEMS: readonly SlotItem[] = [];

export function useSlotItems(
  _slot: string,
  _machineId: string | null,
  _workdir?: string,
): readonly SlotItem[] {
  return NO_ITEMS;
}
