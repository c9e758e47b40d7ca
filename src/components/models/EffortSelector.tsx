/**
 * Lets the user choose the reasoning effort of a model: from a list that explains the levels, or on a card
 * with a segment for each.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Text } from '@/components/ui/Text';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { type EffortLevel, shownEffortLevels } from '@/sync/models/effortLevels';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const ICONS: Record<EffortLevel, IconName> = {
  default: 'sparkles-outline',
  low: 'flash-outline',
  medium: 'speedometer-outline',
  high: 'flask-outline',
  xhigh: 'rocket-outline',
  max: 'diamond-outline',
};

export type EffortSelectorProps = {
  value: string;
  onChange: (level: EffortLevel) => void;
  /** With an empty string, there is no title. */
  title?: string;
  /** The levels that the model supports. */
  availableLevels?: readonly string[];
  variant?: 'list' | 'card';
  /** Has an effect only on the card. */
  disabled?: boolean;
  testIdPrefix?: string;
};

export function EffortSelector({ variant = 'list', ...props }: EffortSelectorProps) {
  return variant === 'card' ? <EffortCard {...props} /> : <EffortList {...props} />;
}

function EffortList({
  title = t('i18nOther.effort'),
  value,
  onChange,
  availableLevels,
  testIdPrefix = 'effort',
}: EffortSelectorProps) {
  const { text } = useUnistyles().theme.colors;
  return (
    <ItemGroup title={title}>
      {shownEffortLevels(availableLevels).map((level) => {
        const isChosen = level.value === value;
        return (
          <Item
            key={level.value}
            icon={<RowIcon name={ICONS[level.value]} color={isChosen ? text : undefined} />}
            title={level.label()}
            subtitle={level.hint()}
            rightElement={isChosen && <Icon name="checkmark" size={20} color={text} />}
            showChevron={false}
            selected={isChosen}
            onPress={() => onChange(level.value)}
            testID={`${testIdPrefix}-${level.value}`}
          />
        );
      })}
    </ItemGroup>
  );
}

function EffortCard({
  title = t('i18nOther.effort'),
  value,
  onChange,
  availableLevels,
  disabled = false,
  testIdPrefix = 'effort',
}: EffortSelectorProps) {
  const levels = shownEffortLevels(availableLevels);
  const chosen = levels.findIndex((level) => level.value === value);
  const choose = (index: number) => {
    const level = levels[index];
    if (level && index !== chosen && !disabled) onChange(level.value);
  };
  const keysOf = useChoiceKeys(levels.length, chosen, choose);
  return (
    <View style={styles.selector}>
      {!!title && <Text style={styles.title}>{title}</Text>}
      <View style={styles.card}>
        <View role="radiogroup" style={styles.segments} testID={`${testIdPrefix}-segments`}>
          {levels.map((level, index) => (
            <PlainPressable
              key={level.value}
              {...keysOf(index)}
              role="radio"
              aria-checked={index === chosen}
              aria-label={level.label()}
              disabled={disabled}
              // The hover background would hide the label, whose colour suits the accent colour.
              feedback={index === chosen ? 'dim' : 'fill'}
              onPress={() => choose(index)}
              style={[styles.segment, index === chosen && styles.chosenSegment]}
              testID={`${testIdPrefix}-${level.value}`}
            >
              <Text numberOfLines={1} style={[styles.segmentLabel, index === chosen && styles.chosenLabel]}>
                {level.label()}
              </Text>
            </PlainPressable>
          ))}
        </View>
        {levels[chosen] && (
          <Text style={styles.hint} testID={`${testIdPrefix}-hint`}>
            {levels[chosen].hint()}
          </Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  selector: { gap: ui.space[2] },
  title: { ...ui.type.caption, paddingHorizontal: ui.space[3], color: theme.colors.textSecondary },
  card: {
    padding: ui.space[1],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  segments: { flexDirection: 'row' },
  segment: {
    flex: 1,
    minWidth: 0,
    minHeight: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  chosenSegment: { backgroundColor: theme.colors.accent.base },
  // Small enough for six levels side by side on a phone.
  segmentLabel: { ...ui.type.caption, color: theme.colors.text },
  chosenLabel: { ...semiBoldText(), color: theme.colors.accent.on },
  hint: {
    ...ui.type.bodySmall,
    padding: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
