/** The cards of a conversation that are settled, folded away. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { decisionTitleFor } from '@/attention/cardTitles';
import { loadRetiredDecisionCards } from '@/attention/decisionLoads';
import { retiredRowLabel, retiredTime } from '@/attention/pendingLabels';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { dockStyles } from './dockStyles';
import { useDecisionView } from './useDecisionViews';

type WobbaRetiredCardsProps = {
  /** The main conversation of a persona, or any conversation. */
  wobbaId: string;
  /** Absent: the cards of every machine. Null: not known yet, so none. */
  sourceMachineId?: string | null;
};

export function WobbaRetiredCards({ wobbaId, sourceMachineId }: WobbaRetiredCardsProps) {
  const { theme } = useUnistyles();
  const [isOpen, setIsOpen] = useState(false);
  const { retired } = useDecisionView(wobbaId, sourceMachineId);
  useEffect(() => {
    // The list then holds what the app has seen itself.
    if (sourceMachineId !== null) loadRetiredDecisionCards(wobbaId, sourceMachineId ?? null).catch(() => {});
  }, [wobbaId, sourceMachineId]);
  if (retired.length === 0) return null;
  return (
    <View>
      <PlainPressable
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        feedback="fill"
        style={styles.toggle}
        testID="retired-cards"
      >
        <Icon
          name={isOpen ? 'chevron-down' : 'chevron-forward'}
          size={ui.space[4]}
          color={theme.colors.textSecondary}
        />
        <Text style={dockStyles.hint}>{t('i18nWobba.retiredCards', { count: retired.length })}</Text>
      </PlainPressable>
      {isOpen &&
        retired.map((card) => (
          <View key={card.id} style={styles.row} testID={`retired-card-${card.id}`}>
            <Text numberOfLines={2} style={styles.title}>
              {decisionTitleFor(card)}
            </Text>
            <Text style={styles.outcome}>{`${retiredRowLabel(card)} · ${retiredTime(card)}`}</Text>
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: ui.control.input,
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  row: {
    paddingVertical: ui.space[2],
    paddingLeft: ui.space[2] + ui.space[4] + ui.space[3],
    paddingRight: ui.space[2],
  },
  title: { ...ui.type.bodySmall, color: theme.colors.text },
  outcome: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
