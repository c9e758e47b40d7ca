/** An idea in a list. A swipe reveals buttons to accept or reject it without opening it. */
import { useRef } from 'react';
import { type AccessibilityActionEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import {
  decisionLabels,
  type Idea,
  type IdeaDecision,
  ideaQuickDecisions,
  isHandledIdea,
  statusLabel,
} from '@/sync/personas/ideas';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { systemClock } from '@/utils/clock';
import { SwipeRow } from './SwipeRow';

export const IDEA_RAIL_WIDTH = 2 * ui.control.large + 3 * ui.space[3];

/** The touch that swipes must not open the idea as well. */
const IGNORE_PRESSES_MS = 1000;
/** In browsers, a mouse still clicks after a swipe, however long that took. */
const CLICK_AFTER_SWIPE_MS = 100;

export type IdeaCardProps = {
  idea: Idea;
  /** Whether its buttons are visible. */
  expanded: boolean;
  /** Whether deciding is currently disabled. */
  pending: boolean;
  divider: boolean;
  onExpand: (expanded: boolean) => void;
  onDetail: () => void;
  onDecide: (idea: Idea, decision: IdeaDecision) => void;
};

export function IdeaCard(props: IdeaCardProps) {
  const { idea, expanded, pending, divider, onExpand, onDetail, onDecide } = props;
  const ignorePressesUntil = useRef(0);
  const isOpen = expanded && !isHandledIdea(idea);

  const ignorePresses = (ms: number) => {
    ignorePressesUntil.current = Math.max(ignorePressesUntil.current, systemClock.now() + ms);
  };
  const press = () => {
    if (systemClock.now() < ignorePressesUntil.current) return;
    if (isOpen) onExpand(false);
    else onDetail();
  };
  const decide = (decision: IdeaDecision) => {
    onExpand(false);
    onDecide(idea, decision);
  };
  const act = ({ nativeEvent }: AccessibilityActionEvent) => {
    if (nativeEvent.actionName === 'showDecisions') onExpand(true);
    else if (nativeEvent.actionName === 'accept') decide('accepted');
    else if (nativeEvent.actionName === 'reject') decide('rejected');
  };

  return (
    <View style={[styles.place, divider && styles.divider]} testID={`idea-${idea.id}`}>
      {isHandledIdea(idea) ? (
        <PlainPressable feedback="fill" disabled={pending} onPress={press} style={styles.card}>
          <IdeaSummary idea={idea} />
        </PlainPressable>
      ) : (
        <SwipeRow
          open={expanded}
          enabled={!pending}
          actionsWidth={IDEA_RAIL_WIDTH}
          actions={<QuickDecisions active={expanded} pending={pending} onDecide={decide} />}
          onSwipeStart={(opens) => {
            ignorePresses(IGNORE_PRESSES_MS);
            if (opens) onExpand(true);
          }}
          onSwipeEnd={(open) => {
            ignorePresses(CLICK_AFTER_SWIPE_MS);
            onExpand(open);
          }}
        >
          <PlainPressable
            feedback="fill"
            disabled={pending}
            onPress={press}
            accessibilityActions={[
              { name: 'showDecisions', label: t('i18nWobba.showDecisions') },
              { name: 'accept', label: decisionLabels.accepted },
              { name: 'reject', label: decisionLabels.rejected },
            ]}
            onAccessibilityAction={act}
            style={[styles.card, isOpen && styles.openCard]}
          >
            <IdeaSummary idea={idea} />
          </PlainPressable>
        </SwipeRow>
      )}
    </View>
  );
}

function IdeaSummary({ idea }: { idea: Idea }) {
  const { colors } = useUnistyles().theme;
  return (
    <>
      <View style={styles.icon}>
        <Icon name={statusIcon(idea.status)} size={ui.space[6]} color={colors.textSecondary} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={2} style={styles.title}>
          {idea.title}
        </Text>
        {idea.status !== 'proposed' && <Text style={styles.status}>{statusLabel(idea.status)}</Text>}
        <Text numberOfLines={4} style={styles.summary}>
          {idea.minimalAction || idea.rationale}
        </Text>
      </View>
    </>
  );
}

function QuickDecisions({
  active,
  pending,
  onDecide,
}: {
  active: boolean;
  pending: boolean;
  onDecide: (decision: IdeaDecision) => void;
}) {
  const { colors } = useUnistyles().theme;
  const looks = {
    accepted: { variant: 'primary', icon: 'thumbs-up-outline', color: colors.accent.on },
    rejected: { variant: 'destructive', icon: 'thumbs-down-outline', color: '#FFFFFF' },
  } as const;
  return (
    <View
      aria-hidden={!active}
      importantForAccessibility={active ? 'auto' : 'no-hide-descendants'}
      style={[styles.rail, (!active || pending) && styles.untouchable]}
    >
      {ideaQuickDecisions.map((decision) => (
        <Button
          key={decision}
          iconOnly
          size="large"
          variant={looks[decision].variant}
          leading={<Icon name={looks[decision].icon} size={22} color={looks[decision].color} />}
          accessibilityLabel={decisionLabels[decision]}
          disabled={pending || !active}
          onPress={() => onDecide(decision)}
          testID={`idea-quick-${decision}`}
        />
      ))}
    </View>
  );
}

export function statusIcon(status: string): IconName {
  switch (status) {
    case 'accepted':
      return 'checkmark-circle-outline';
    case 'rejected':
      return 'close-circle-outline';
    case 'deferred':
      return 'time-outline';
    default:
      return 'bulb-outline';
  }
}

const styles = StyleSheet.create((theme) => ({
  place: { paddingVertical: ui.space[1] },
  divider: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.colors.divider },
  card: {
    flexDirection: 'row',
    gap: ui.space[3],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.card,
  },
  openCard: { backgroundColor: theme.colors.groupped.listCard },
  icon: {
    width: ui.control.large,
    height: ui.control.large,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.groupped.listCardRaised,
  },
  texts: { flex: 1, minWidth: 0, gap: ui.space[1] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  status: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  summary: { ...ui.type.secondary, color: theme.colors.textSecondary },
  rail: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
  },
  untouchable: { pointerEvents: 'none' },
}));
