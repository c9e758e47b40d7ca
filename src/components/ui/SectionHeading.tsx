/** The heading of a section, with optional content at its end. */
import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Text } from './Text';

export function SectionHeading({
  title,
  hint,
  leading,
  children,
  inset = 'card',
  style,
  titleStyle,
  titleLines,
  testID,
}: {
  /** In sentence case. The style sets the capitals. */
  title: string;
  /** A sentence below the title. */
  hint?: string;
  /** Shown before the title, such as an icon. */
  leading?: ReactNode;
  /** Shown at the end of the line, such as a button. */
  children?: ReactNode;
  /** "card" aligns the heading with the text of the cards below it, and "none" with their edge. */
  inset?: 'card' | 'none';
  style?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  titleLines?: number;
  testID?: string;
}) {
  return (
    <View style={[styles.heading, inset === 'card' && styles.inset, style]} testID={testID}>
      <View style={styles.line}>
        {leading}
        <Text
          accessibilityRole="header"
          aria-level={2}
          numberOfLines={titleLines}
          style={[styles.title, titleStyle]}
        >
          {title}
        </Text>
        {children}
      </View>
      {!!hint && <Text style={styles.hint}>{hint}</Text>}
    </View>
  );
}

/** A section of a page with its heading. */
export function Section({
  end,
  style,
  children,
  testID,
  ...heading
}: {
  title: string;
  hint?: string;
  /** Shown before the title, such as an icon. */
  leading?: ReactNode;
  /** Shown at the end of the heading. */
  end?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
  testID?: string;
}) {
  return (
    <View style={[styles.section, style]} testID={testID}>
      <SectionHeading {...heading} style={styles.close}>
        {end && <View style={styles.end}>{end}</View>}
      </SectionHeading>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: ui.space[2] },
  close: { paddingTop: 0, paddingBottom: 0 },
  end: { marginLeft: 'auto' },
  heading: { gap: ui.space[1], paddingTop: ui.space[4], paddingBottom: ui.space[2] },
  inset: { paddingHorizontal: ui.space[3] },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: {
    ...ui.type.secondary,
    flexShrink: 1,
    letterSpacing: 0.1,
    textTransform: 'uppercase',
    color: theme.colors.groupped.sectionTitle,
  },
  hint: { ...ui.type.caption, color: theme.colors.groupped.sectionTitle },
}));
