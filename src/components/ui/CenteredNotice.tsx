/** Takes the place of content that is loading, can't be reached or is gone. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import { Icon, type IconName } from './icons/Icon';
import { Text } from './Text';

export function CenteredNotice({
  icon,
  iconColor,
  title,
  hint,
  children,
  testID,
}: {
  /** Without it, a spinner shows; with null, the words stand alone. */
  icon?: IconName | null;
  iconColor?: string;
  title?: string;
  hint?: string;
  /** Usually buttons that help. */
  children?: ReactNode;
  testID?: string;
}) {
  const { colors } = useUnistyles().theme;
  // A page that is nothing but a notice is named by it.
  const heading = icon !== undefined && ({ accessibilityRole: 'header', 'aria-level': 2 } as const);
  return (
    <View style={styles.notice} testID={testID}>
      {icon && <Icon name={icon} size={36} color={iconColor ?? colors.textSecondary} />}
      {icon === undefined && <ActivityIndicator size="small" />}
      {!!(title || hint) && (
        <View style={styles.texts}>
          {!!title && (
            <Text {...heading} style={styles.title}>
              {title}
            </Text>
          )}
          {!!hint && (
            <Text {...(!title && heading)} style={styles.hint}>
              {hint}
            </Text>
          )}
        </View>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  notice: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: ui.space[3], padding: ui.space[6] },
  texts: { gap: ui.space[1], maxWidth: ui.content.dialog },
  title: { ...ui.type.body, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  hint: { ...ui.type.secondary, textAlign: 'center', color: theme.colors.textSecondary },
}));
