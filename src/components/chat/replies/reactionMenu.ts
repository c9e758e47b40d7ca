/** The entry of a message's menu that leads to the reactions, and the picker that it opens. */
import { Dimensions } from 'react-native';
import type { ContextMenuItem, ContextMenuPoint } from '@/components/ui/menu/contextMenu';
import { MENU_WIDTH, menuHeight } from '@/components/ui/menu/menuLayout';
import { runEdit } from '@/hooks/useAction';
import { machineReactToMessage, sessionSupportsReactions } from '@/sync/ops/sessionEdits';
import { useReactionStore } from '@/sync/transcript/reactions/reactionStore';
import { REACTION_PALETTE, userHasReacted } from '@/sync/transcript/reactions/reactions';
import { t } from '@/text';
import { openMobileMessageMenu } from './openMobileMessageMenu';

const REACT_MENU_KEY = 'react';

export function reactMenuEntries(
  sessionId: string,
  messageId: string | null | undefined,
  supported = sessionSupportsReactions(sessionId),
): ContextMenuItem[] {
  if (!messageId || !supported) return [];
  return [
    {
      key: REACT_MENU_KEY,
      label: t('i18nSession.reactMessage'),
      icon: 'happy-outline',
      onSelect: () => openReactionPicker(sessionId, messageId),
    },
  ];
}

/** Choosing a reaction that the user has given takes it back. */
export function reactionPickerEntries(
  sessionId: string,
  messageId: string,
  react = machineReactToMessage,
): ContextMenuItem[] {
  const reactions = useReactionStore.getState().bySession.get(sessionId);
  return REACTION_PALETTE.map((emoji) => {
    const checked = userHasReacted(reactions, messageId, emoji);
    return {
      key: `${REACT_MENU_KEY}-${emoji}`,
      label: checked ? `${emoji} ✓` : emoji,
      checked,
      onSelect: () => runEdit(() => react(sessionId, messageId, emoji, checked)),
    };
  });
}

function openReactionPicker(sessionId: string, messageId: string, point?: ContextMenuPoint): void {
  const entries = reactionPickerEntries(sessionId, messageId);
  openMobileMessageMenu(entries, point ?? centred(entries));
}

/** Centres the whole picker: with only its corner at the window's centre, its last rows would not fit. */
function centred(entries: readonly ContextMenuItem[]): ContextMenuPoint {
  const { width, height } = Dimensions.get('window');
  return { x: (width - MENU_WIDTH) / 2, y: Math.max(0, (height - menuHeight(entries)) / 2) };
}
