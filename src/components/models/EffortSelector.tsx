/**
 * Lets the user choose the reasoning effort of a model: from a list that explains the levels, or on a card
 * with a segment for each.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { type EffortLevel, shownEffortLevels } from '@/sync/models/effortLevels';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChoiceRow } from './ChoiceRow';

const ICONS: Record<EffortLevel, IconName> = {
  default: 'sparkles-outline',
  low: 'flash-outline',
  medium: 'speedometer-outline',
  high: 'flask-outline',
  xhigh: 'rocket-outline',
  max: 'diamond-outline',
};

/** Number of segments that fit side by side on a phone. */
const ROW_MAX = 4;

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

export function EffortSelector({
  title = t('i18nOther.effort'),
  variant = 'list',
  ...props
}: EffortSelectorProps) {
  return (
    <View style={styles.selector}>
      {!!title && <Text style={styles.title}>{title}</Text>}
      {variant === 'card' ? <EffortSegments {...props} /> : <EffortList {...props} />}
    </View>
  );
}

function EffortList({ value, onChange, availableLevels, testIdPrefix = 'effort' }: EffortSelectorProps) {
  const { textSecondary, accent } = useUnistyles().theme.colors;
  return (
    <View role="radiogroup">
      {shownEffortLevels(availableLevels).map((level) => {
        const isChosen = level.value === value;
        return (
          <ChoiceRow
            key={level.value}
            mark={<Icon name={ICONS[level.value]} size={20} color={isChosen ? accent.base : textSecondary} />}
            title={level.label()}
            subtitle={level.hint()}
            isChosen={isChosen}
            onPress={() => onChange(level.value)}
            testID={`${testIdPrefix}-${level.value}`}
          />
        );
      })}
    </View>
  );
}

function EffortSegments({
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
            style={[styles.segment(levels.length), index === chosen && styles.chosenSegment]}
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
  );
}

const styles = StyleSheet.create((theme) => ({
  selector: { gap: ui.space[2] },
  title: { ...ui.type.caption, paddingHorizontal: ui.space[3], color: theme.colors.textSecondary },
  card: {
    padding: ui.space[2],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  segments: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[1] },
  // With more segments, two even rows keep the labels whole.
  segment: (count: number) => ({
    flexGrow: 1,
    flexBasis: count > ROW_MAX ? '30%' : 0,
    minHeight: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[1],
    borderRadius: ui.radius.control,
  }),
  chosenSegment: { backgroundColor: theme.colors.accent.base },
  segmentLabel: { ...ui.type.label, color: theme.colors.text },
  chosenLabel: { ...semiBoldText(), color: theme.colors.accent.on },
  hint: {
    ...ui.type.bodySmall,
    paddingTop: ui.space[2],
    paddingHorizontal: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
