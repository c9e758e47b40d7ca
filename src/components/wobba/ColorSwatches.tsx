/** The colours that a persona can have. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { touchGap, touchSlop } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { OWN_COLOR } from '@/components/ui/ownColor';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { nearestWobbaColorKey, WOBBA_COLOR_HEX, WOBBA_COLORS } from '@/sync/personas/wobbaColors';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const SWATCH_SIZE = 26;
/**
 * Derived from the swatch's size, like the `touchSlop` below, so that spacing and touch areas
 * change together with it.
 */
const GAP = touchGap(SWATCH_SIZE, ui.space[3]);

/**
 * Holds no choice of its own: the mark moves only when the parent passes a new `color`.
 */
export function ColorSwatches({
  color,
  withCheck = false,
  onChoose,
}: {
  color: string | undefined;
  /** Also marks the chosen colour with a check. */
  withCheck?: boolean;
  onChoose: (color: string) => void;
}) {
  // The colour is matched to the nearest one of the palette, so a value that isn't in it still
  // marks a swatch.
  const chosen = WOBBA_COLORS.indexOf(WOBBA_COLOR_HEX[nearestWobbaColorKey(color)]);
  // Choosing the marked swatch again reports nothing, so `onChoose` means a change. The check of
  // `swatch` covers an index outside the list.
  const choose = (index: number) => {
    const swatch = WOBBA_COLORS[index];
    if (swatch && index !== chosen) onChoose(swatch);
  };
  // The keyboard gets the same `choose` as a press, so both follow the same rule.
  const keysOf = useChoiceKeys(WOBBA_COLORS.length, chosen, choose);
  return (
    <View role="radiogroup" aria-label={t('wobbaUi.color')} style={styles.swatches}>
      {WOBBA_COLORS.map((swatch, index) => (
        <PlainPressable
          key={swatch}
          {...keysOf(index)}
          role="radio"
          aria-checked={index === chosen}
          aria-label={t(`wobbaColors.${nearestWobbaColorKey(swatch)}`)}
          onPress={() => choose(index)}
          hitSlop={touchSlop(SWATCH_SIZE)}
          {...OWN_COLOR}
          style={[styles.swatch, { backgroundColor: swatch }, index === chosen && styles.chosen]}
          testID={`wobba-color-${index}`}
        >
          {withCheck && index === chosen && <Icon name="checkmark" size={16} color="#FFFFFF" />}
        </PlainPressable>
      ))}
    </View>
  );
}

/**
 * The chosen border of 3 on both sides leaves 20 of the 26 points, enough for the check of 16.
 */
const styles = StyleSheet.create((theme) => ({
  swatches: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: GAP,
    // This width results in two even rows.
    maxWidth: 6 * SWATCH_SIZE + 5 * GAP,
  },
  swatch: {
    width: SWATCH_SIZE,
    height: SWATCH_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  chosen: { borderWidth: 3, borderColor: theme.colors.text },
}));
