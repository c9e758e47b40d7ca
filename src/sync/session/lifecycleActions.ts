/** What the user may do to a conversation as a whole. */
export type LifecycleActions = { rename: boolean; pin: boolean; archive: boolean; delete: boolean };

export function conversationLifecycleActions(conversation: {
  isWobbaMain: boolean;
  renamable: boolean;
  connected: boolean;
  active: boolean;
}): LifecycleActions {
  const { isWobbaMain, renamable, connected, active } = conversation;
  // A persona's main thread lives and ends with the persona.
  if (isWobbaMain) return { rename: false, pin: false, archive: false, delete: false };
  return { rename: renamable, pin: true, archive: connected, delete: !connected && !active };
}
