/** The settled cards of a conversation, below a row that unfolds them. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { decisionTitleFor } from '@/attention/cardTitles';
import { loadRetiredDecisionCards } from '@/attention/decisionLoads';
import { retiredRowLabel } from '@/attention/pendingLabels';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';
import { useDecisionView } from './useDecisionViews';

type WobbaRetiredCardsProps = {
  /** The main conversation of a persona, or any conversation. */
  wobbaId: string;
  /** Undefined for the cards of every machine; null while the machine isn't known, which shows none. */
  sourceMachineId?: string | null;
};

export function WobbaRetiredCards({ wobbaId, sourceMachineId }: WobbaRetiredCardsProps) {
  const [isOpen, setIsOpen] = useState(false);
  const { retired } = useDecisionView(wobbaId, sourceMachineId);
  // If this fails, the list still has the cards that were settled while the app ran.
  useKeyedLoad(sourceMachineId === null ? null : [wobbaId, sourceMachineId], () =>
    loadRetiredDecisionCards(wobbaId, sourceMachineId ?? null),
  );
  if (retired.length === 0) return null;
  return (
    <View>
      <DisclosureRow
        label={t('i18nWobba.retiredCards', { count: retired.length })}
        isOpen={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        style={styles.toggle}
        labelStyle={dockStyles.hint}
        testID="retired-cards"
      />
      {isOpen &&
        retired.map((card) => (
          <View key={card.id} style={styles.row} testID={`retired-card-${card.id}`}>
            <Text numberOfLines={2} style={styles.title}>
              {decisionTitleFor(card)}
            </Text>
            <Text style={styles.outcome}>
              {`${retiredRowLabel(card)} · ${formatTimeOrMoment(card.createdAtMs || '')}`}
            </Text>
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  toggle: { minHeight: ui.control.input, gap: ui.space[3] },
  row: {
    paddingVertical: ui.space[2],
    paddingLeft: ui.space[2] + ui.space[4] + ui.space[3],
    paddingRight: ui.space[2],
  },
  title: { ...ui.type.bodySmall, color: theme.colors.text },
  outcome: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
