/** The entries of a message's menu, in their order. They are created for each opening. */
import { namedIcon } from '@/components/ui/icons/isIconName';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { sync } from '@/sync/sync';
import { excerptOf } from '@/sync/transcript/items/replyText';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { persistedMessageId } from '../list/buildChatRows';
import { useMessageReplyStore } from '../replies/messageReplyStore';
import { reactMenuEntries } from '../replies/reactionMenu';
import type { TurnForkAction, TurnPluginAction } from './turnActions';
import type { PluginActionState, PluginActionStates } from './usePluginActionStates';

type Bubble = {
  sessionId: string;
  message: DisplayMessage;
  shownText: string;
  compact: boolean;
  copy: ContextMenuEntry;
};

export type BranchOffers = {
  pending: boolean;
  /** The editor was just closed with the keyboard, whose focus returns to the button that opened it. */
  regainsFocus: boolean;
  edit: () => void;
  resend: () => void;
};

export type PluginOffers = {
  actions: readonly TurnPluginAction[];
  states: PluginActionStates;
  run: (action: TurnPluginAction) => void;
};

export function userMenuEntries(bubble: Bubble, branch: BranchOffers | undefined): ContextMenuEntry[] {
  const { sessionId, message, copy } = bubble;
  // The machine doesn't know it, so that nobody can reply or react to it.
  const hasFailed = message.meta?.deliveryState === 'failed';
  const entries = hasFailed ? [] : replyEntries(bubble);
  if (message.meta?.deliveryState === 'sending') return entries;
  entries.push(copy);
  if (branch) {
    const { pending: disabled, edit, resend } = branch;
    entries.push(
      {
        key: 'edit-resend',
        label: t('i18nSession.editResend'),
        icon: 'pencil-outline',
        disabled,
        onSelect: edit,
      },
      { key: 'resend', label: t('i18nSession.resend'), icon: 'refresh-outline', disabled, onSelect: resend },
    );
  }
  const messageId = persistedMessageId(message);
  if (!hasFailed) return [...entries, ...reactMenuEntries(sessionId, messageId)];
  // Otherwise the device would keep a failed message until it is sent.
  const onSelect = () => sync.forgetSubmission(sessionId, messageId);
  return [
    ...entries,
    { key: 'delete', label: t('common.delete'), icon: 'trash-outline', destructive: true, onSelect },
  ];
}

export function agentMenuEntries(
  bubble: Bubble,
  offers: {
    report?: () => void;
    plugins: PluginOffers;
    fork?: TurnForkAction;
  },
): ContextMenuEntry[] {
  const { report, plugins, fork } = offers;
  const entries: ContextMenuEntry[] = [];
  if (report) {
    entries.push({
      key: 'report-issue',
      label: t('i18nSession.reportIssue'),
      icon: 'bug-outline',
      onSelect: report,
    });
  }
  entries.push(...replyEntries(bubble), bubble.copy);
  for (const action of plugins.actions) {
    const state = plugins.states.get(action.id);
    entries.push({
      key: `plugin-${action.id}`,
      label: action.title,
      icon: pluginActionIcon(action, state),
      disabled: state === 'pending',
      onSelect: () => plugins.run(action),
    });
  }
  entries.push(...reactMenuEntries(bubble.sessionId, persistedMessageId(bubble.message)));
  if (fork) {
    const label = t('i18nSession.newFromHere');
    entries.push({
      key: 'fork',
      label,
      icon: 'git-branch-outline',
      disabled: fork.pending,
      onSelect: fork.onPress,
    });
  }
  return entries;
}

export function pluginActionIcon(action: TurnPluginAction, state: PluginActionState | undefined) {
  return state === 'done'
    ? namedIcon(action.successIcon, 'checkmark-outline')
    : namedIcon(action.icon, 'extension-puzzle-outline');
}

function replyEntries({ sessionId, message, shownText, compact }: Bubble): ContextMenuEntry[] {
  // A reply quotes words, which a picture lacks.
  if (!compact || !excerptOf(shownText)) return [];
  const onSelect = () =>
    useMessageReplyStore
      .getState()
      .request(sessionId, { messageId: persistedMessageId(message), text: shownText });
  return [{ key: 'reply', label: t('i18nSession.reply'), icon: 'arrow-undo-outline', onSelect }];
}
