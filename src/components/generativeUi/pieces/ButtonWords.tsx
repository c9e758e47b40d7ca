/** The label of a button, and below it the words that a press sends or copies, where they differ. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

type ButtonWordsProps = { below: string; color: string; children: ReactNode };

export function ButtonWords({ below, color, children }: ButtonWordsProps) {
  return (
    <View style={styles.words}>
      {children}
      {!!below && <Text style={[styles.below, { color }]}>{below}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  words: { flexShrink: 1, minWidth: 0 },
  below: { ...ui.type.caption, ...Typography.default(), textAlign: 'center' },
});
