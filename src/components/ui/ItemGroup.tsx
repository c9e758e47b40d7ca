/** A titled card of rows. */
import { Children, cloneElement, Fragment, isValidElement, memo, type ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { layout } from './layout/ContentColumn';
import { SectionHeading } from './SectionHeading';
import { Text } from './Text';

export type ItemGroupProps = {
  title?: ReactNode;
  footer?: string;
  children?: ReactNode;
  testID?: string;
  style?: StyleProp<ViewStyle>;
  headerStyle?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  footerStyle?: StyleProp<ViewStyle>;
  footerTextStyle?: StyleProp<TextStyle>;
};

export const ItemGroup = memo(function ItemGroup({
  title,
  footer,
  children,
  testID,
  style,
  headerStyle,
  titleStyle,
  containerStyle,
  footerStyle,
  footerTextStyle,
}: ItemGroupProps) {
  const { shadow } = useUnistyles().theme.colors;
  return (
    <View style={[styles.wrapper, style]} testID={testID}>
      <View style={styles.column}>
        {title ? (
          <View style={[styles.header, headerStyle]}>
            {typeof title === 'string' ? (
              <SectionHeading title={title} inset="none" style={styles.bare} titleStyle={titleStyle} />
            ) : (
              title
            )}
          </View>
        ) : (
          <View style={styles.untitled} />
        )}
        <View
          style={[styles.card, { shadowColor: shadow.color, shadowOpacity: shadow.opacity }, containerStyle]}
        >
          {withDividers(children)}
        </View>
        {!!footer && (
          <View style={[styles.footer, footerStyle]}>
            <Text style={[styles.footerText, footerTextStyle]}>{footer}</Text>
          </View>
        )}
      </View>
    </View>
  );
});

/**
 * Gives every row but the last `showDivider`, unless the row sets it to false. A row that a condition left
 * out still counts as one.
 */
function withDividers(rows: ReactNode): ReactNode {
  const last = Children.count(rows) - 1;
  return Children.map(rows, (row, index) =>
    isValidElement<{ showDivider?: boolean }>(row) && row.type !== Fragment
      ? cloneElement(row, { showDivider: index < last && row.props.showDivider !== false })
      : row,
  );
}

const styles = StyleSheet.create((theme) => ({
  wrapper: { alignItems: 'center' },
  column: { width: '100%', maxWidth: layout.maxWidth, paddingHorizontal: ui.space[1] },
  header: { paddingTop: ui.space[4], paddingBottom: ui.space[2], paddingHorizontal: ui.space[6] },
  bare: { paddingTop: 0, paddingBottom: 0 },
  untitled: { height: ui.space[4] },
  card: {
    marginHorizontal: ui.space[3],
    borderRadius: ui.radius.card,
    overflow: 'hidden',
    backgroundColor: theme.colors.groupped.card,
    shadowOffset: { width: 0, height: 0.33 },
    shadowRadius: 0,
    elevation: 1,
  },
  footer: { paddingTop: ui.space[2], paddingBottom: ui.space[4], paddingHorizontal: ui.space[6] },
  footerText: { ...ui.type.secondary, letterSpacing: 0, color: theme.colors.groupped.sectionTitle },
}));
