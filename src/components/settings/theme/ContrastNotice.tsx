import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { judgeContrast } from '@/theme/colorMath';
import { resolveTheme } from '@/theme/resolveTheme';
import { ui } from '@/theme/sizeTokens';
import type { ThemeSpec } from '@/theme/themeSpec';
import type { Appearance } from '@/theme/themeTypes';

/** Warns if the theme's text is hard to read. */
export function ContrastNotice({ spec, appearance }: { spec: ThemeSpec; appearance: Appearance }) {
  const { box, ink } = useUnistyles().theme.colors;
  const { text, surface } = resolveTheme(spec, appearance).colors;
  const judgement = judgeContrast(text, surface);
  if (!judgement || judgement.passesText) return null;
  const ratio = formatNumber(judgement.ratio, 1);
  return (
    <View
      accessibilityRole="alert"
      style={[styles.box, { borderColor: box.warning.border }]}
      testID="theme-contrast-warning"
    >
      <Icon name="warning-outline" size={18} color={box.warning.text} />
      <Text style={[styles.text, { color: ink.box.warning.text }]}>
        {judgement.passesLarge
          ? t('settingsSweep.contrastLow', { ratio })
          : t('settingsSweep.contrastCritical', { ratio })}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    padding: ui.space[3],
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.control,
  },
  text: { ...ui.type.label, flex: 1 },
});
