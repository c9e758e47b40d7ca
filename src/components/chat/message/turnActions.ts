/** What the chat list lets a message offer, and when a message must render again. */
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';

/** Starts a new conversation from a turn. */
export type TurnForkAction = { pending: boolean; onPress: () => void };

export type TurnPluginAction = {
  id: string;
  title: string;
  /** As the plugin names them: the app may not have these glyphs. */
  icon?: string;
  successIcon?: string;
  run: () => Promise<unknown>;
};

export type ResendOutcome = 'sent' | 'declined' | 'failed';

/** Sends a user's message again with these words. It shows its own failures to the user. */
export type UserTurnBranchAction = { pending: boolean; onSubmit: (words: string) => Promise<ResendOutcome> };

export type MessageViewProps = {
  message: DisplayMessage;
  metadata: Metadata | null;
  sessionId: string;
  turnForkAction?: TurnForkAction;
  turnPluginActions?: readonly TurnPluginAction[];
  userTurnBranchAction?: UserTurnBranchAction;
};

/** New callbacks alone cause no render: a row keeps those from its last render, so they must read the current state. */
export function sameMessageViewProps(before: MessageViewProps, after: MessageViewProps): boolean {
  return (
    before.message === after.message &&
    before.metadata === after.metadata &&
    before.sessionId === after.sessionId &&
    before.turnForkAction?.pending === after.turnForkAction?.pending &&
    before.userTurnBranchAction?.pending === after.userTurnBranchAction?.pending &&
    sameTurnPluginActions(before.turnPluginActions, after.turnPluginActions)
  );
}

function sameTurnPluginActions(
  one: readonly TurnPluginAction[] | undefined,
  other: readonly TurnPluginAction[] | undefined,
): boolean {
  if (one === other || !one || !other) return one === other;
  return (
    one.length === other.length &&
    one.every(({ id, title, icon }, index) => {
      const twin = other[index];
      return twin?.id === id && twin.title === title && twin.icon === icon;
    })
  );
}
