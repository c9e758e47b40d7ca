/** The part of a card that is drawn by one row of a virtual list. For shorter lists, use `ItemGroup`. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export function CardPart({
  isFirst,
  isLast,
  children,
}: {
  isFirst: boolean;
  isLast: boolean;
  children: ReactNode;
}) {
  return (
    <View style={[styles.part, isFirst && styles.first, isLast ? styles.last : styles.divided]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  part: { overflow: 'hidden', backgroundColor: theme.colors.groupped.card },
  first: { borderTopLeftRadius: ui.radius.card, borderTopRightRadius: ui.radius.card },
  last: { borderBottomLeftRadius: ui.radius.card, borderBottomRightRadius: ui.radius.card },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.colors.divider },
}));
