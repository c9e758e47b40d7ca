/** The page for groups of rows. */
import { memo, type ReactNode, type Ref } from 'react';
import { ScrollView, type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { isMacTauri } from './window/hostWindow';

type PageProps = {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  /** This has no effect, since every list is inset and grouped. */
  insetGrouped?: boolean;
};

export type ItemListProps = PageProps &
  Omit<ScrollViewProps, 'contentContainerStyle'> & { ref?: Ref<ScrollView> };

export const ItemList = memo(function ItemList({
  children,
  style,
  containerStyle,
  insetGrouped: _,
  ...rest
}: ItemListProps) {
  return (
    <ScrollView
      {...rest}
      style={[styles.page, isMacTauri() && styles.translucent, style]}
      contentContainerStyle={[styles.content, containerStyle]}
    >
      {children}
    </ScrollView>
  );
});

export function ItemListStatic({ children, style, containerStyle }: PageProps) {
  return (
    <View style={[styles.staticPage, isMacTauri() && styles.translucent, style]}>
      <View style={containerStyle}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  staticPage: { backgroundColor: theme.colors.groupped.background },
  // The desktop window's own background shows through.
  translucent: { backgroundColor: 'transparent' },
  content: { paddingBottom: ui.space[4] },
}));
