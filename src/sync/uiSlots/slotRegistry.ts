/** The places in the app's interface to which host plugins and the user can add entries. */

export type SlotSpec = {
  slot: string;
  /** An entry may call a method of its plugin, instead of showing something. */
  rpc: boolean;
  /** How many are drawn at most. */
  maxItems?: number;
};

export const FRONTEND_SLOTS: readonly SlotSpec[] = [
  { slot: 'chat-header-action', rpc: false },
  { slot: 'nav-item', rpc: false, maxItems: 8 },
  { slot: 'message-toolbar', rpc: true },
  { slot: 'composer-above', rpc: false },
  { slot: 'composer-plus', rpc: true },
];

export function slotSpec(slot: string): SlotSpec | undefined {
  return FRONTEND_SLOTS.find((spec) => spec.slot === slot);
}

export function isRegisteredSlot(slot: unknown): slot is string {
  return typeof slot === 'string' && slotSpec(slot) !== undefined;
}

/** A slot that the app doesn't have accepts nothing. */
export function slotAcceptsTarget(slot: string, kind: string): boolean {
  const spec = slotSpec(slot);
  if (!spec) return false;
  return kind === 'page' || kind === 'url' || (kind === 'rpc' && spec.rpc);
}
