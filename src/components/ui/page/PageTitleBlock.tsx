/** The head of a page's column: its title and its search box. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { contentColumnStyle } from '../layout/ContentColumn';
import { SearchField, type SearchFieldProps } from '../SearchField';
import { Text } from '../Text';

/** The column of a wide page. */
export const pageBodyStyle = contentColumnStyle('wide');

export function PageTitleBlock({
  title,
  subtitle,
  accessory,
}: {
  title: string;
  subtitle?: string;
  /** Shown beside the title. */
  accessory?: ReactNode;
}) {
  return (
    <View style={styles.block}>
      <View style={styles.line}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {accessory}
      </View>
      {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
    </View>
  );
}

export type PageSearchBarProps = Pick<
  SearchFieldProps,
  | 'value'
  | 'found'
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
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3], marginBottom: ui.space[1] },
  // A word that is longer than the line breaks.
  title: { ...ui.type.display, ...semiBoldText(), flex: 1, minWidth: 0, color: theme.colors.text },
  subtitle: { ...ui.type.body, color: theme.colors.textSecondary },
}));
