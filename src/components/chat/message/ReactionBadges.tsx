/** The reactions to a message, as pills over the lower edge of its bubble. */

import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { ReactionBadge } from '@/sync/transcript/reactions/reactions';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** How far the pills reach below the bubble, which leaves that much room for them. */
export const REACTION_OVERHANG = ui.space[3];

type ReactionBadgesProps = {
  messageId: string;
  badges: readonly ReactionBadge[];
  side: 'user' | 'agent';
  /** Only the user's own reactions can be pressed. */
  onToggle?: (emoji: string, byUser: boolean) => void;
};

export function ReactionBadges({ messageId, badges, side, onToggle }: ReactionBadgesProps) {
  if (badges.length === 0) return null;
  return (
    <View
      role="group"
      accessibilityLabel={t('i18nSession.reactionsA11y', {
        list: badges.map(({ emoji }) => emoji).join(' '),
      })}
      testID={`reactions-${messageId}`}
      style={[styles.row, styles[side]]}
    >
      {badges.map(({ emoji, byUser }) => (
        <PlainPressable
          key={emoji}
          onPress={byUser && onToggle ? () => onToggle(emoji, byUser) : undefined}
          style={styles.backing}
        >
          <View style={[styles.pill, byUser && styles.own]}>
            <Text style={styles.emoji}>{emoji}</Text>
          </View>
        </PlainPressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    position: 'absolute',
    bottom: -REACTION_OVERHANG,
    zIndex: 1,
    flexDirection: 'row',
    gap: 2,
    pointerEvents: 'box-none',
  },
  user: { left: -ui.space[1] },
  agent: { right: -ui.space[1] },
  // The accent of an own reaction is translucent: the bubble's edge would show through it.
  backing: {
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surface,
    boxShadow: '0 1px 3px rgba(0, 0, 0, 0.12)',
  },
  pill: {
    minWidth: 26,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[1],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  own: { borderColor: theme.colors.accent.subtle, backgroundColor: theme.colors.accent.subtle },
  emoji: { fontSize: 13, lineHeight: 18 },
}));
