/** The colours that a persona can have. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { OWN_COLOR } from '@/components/ui/ownColor';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { nearestWobbaColorKey, WOBBA_COLOR_HEX, WOBBA_COLORS } from '@/sync/personas/wobbaColors';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const SWATCH_SIZE = 36;

export function ColorSwatches({
  color,
  onChoose,
}: {
  color: string | undefined;
  onChoose: (color: string) => void;
}) {
  const chosen = WOBBA_COLORS.indexOf(WOBBA_COLOR_HEX[nearestWobbaColorKey(color)]);
  const choose = (index: number) => {
    const swatch = WOBBA_COLORS[index];
    if (swatch && index !== chosen) onChoose(swatch);
  };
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
          style={[styles.swatch, index === chosen && styles.chosenSwatch]}
          testID={`wobba-color-${index}`}
        >
          <View {...OWN_COLOR} style={[styles.paint, { backgroundColor: swatch }]}>
            {index === chosen && <Icon name="checkmark" size={16} color="#FFFFFF" />}
          </View>
        </PlainPressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  swatches: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: ui.space[3],
    // This width results in two even rows.
    maxWidth: 6 * SWATCH_SIZE + 5 * ui.space[3],
  },
  swatch: {
    width: SWATCH_SIZE,
    height: SWATCH_SIZE,
    padding: 2,
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: ui.radius.pill,
  },
  chosenSwatch: { borderColor: theme.colors.text },
  paint: { flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: ui.radius.pill },
}));
