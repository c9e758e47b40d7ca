/** What stands at the head of a page's column: its title, and its search box. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { contentColumnStyle } from '../layout/ContentColumn';
import { SearchField, type SearchFieldProps } from '../SearchField';
import { Text } from '../Text';

/** The column that a wide page draws in. */
export const pageBodyStyle = contentColumnStyle('wide');

export function PageTitleBlock({ title, subtitle }: { title: string; subtitle?: string }) {
  return (
    <View style={styles.block}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
    </View>
  );
}

export type PageSearchBarProps = Pick<
  SearchFieldProps,
  | 'value'
  | 'onChangeText'
  | 'placeholder'
  | 'testID'
  | 'onSubmit'
  | 'onClear'
  | 'autoCapitalize'
  | 'autoCorrect'
>;

export function PageSearchBar(props: PageSearchBarProps) {
  return <SearchField {...props} />;
}

const styles = StyleSheet.create((theme) => ({
  block: { marginBottom: ui.space[5] },
  title: {
    ...ui.type.display,
    ...semiBoldText(),
    color: theme.colors.text,
    marginBottom: ui.space[1],
  },
  subtitle: { ...ui.type.body, color: theme.colors.textSecondary },
}));
