import { type ComponentProps, createContext, use, useSyncExternalStore } from 'react';
import { Text as RNText } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { onThemeFontsChange, Typography, themeFonts } from '@/theme/typography';

/** The platform's own text element, without the theme's font and colour. */
export { RNText };

export type TextProps = ComponentProps<typeof RNText> & {
  /** With false, `style` alone sets the font. */
  useDefaultTypography?: boolean;
};

const InsideText = createContext(false);

/** A text in the theme's interface font and text colour. Nested texts inherit the outer one's colour. */
export function Text({
  style,
  useDefaultTypography = true,
  selectable = false,
  children,
  ...rest
}: TextProps) {
  // The compiler would memoise the fonts of the first render, here and in the caller's style sheet.
  'use no memo';
  useSyncExternalStore(onThemeFontsChange, themeFonts, themeFonts);
  const inside = use(InsideText);
  const plain = typeof children === 'string' || typeof children === 'number';
  return (
    <RNText
      {...rest}
      selectable={selectable}
      style={[
        !inside && styles.text,
        rest.numberOfLines === 1 && styles.oneLine,
        useDefaultTypography && Typography.default(),
        style,
      ]}
    >
      {plain || inside ? children : <InsideText value={true}>{children}</InsideText>}
    </RNText>
  );
}

const styles = StyleSheet.create((theme) => ({
  text: { color: theme.colors.text },
  // A browser may enlarge small fonts for its user, but not the line, which would cut them off above and below.
  // Clipped texts shrink in a row only with a `minWidth`, unlike those whose overflow is hidden.
  oneLine: { _web: { overflowX: 'clip', overflowY: 'visible', minWidth: 0 } },
}));
