/** What the strips under a conversation's model are built from. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function StripFrame({ children }: { children: ReactNode }) {
  return (
    <View style={styles.frame} testID="quota-strip">
      {children}
    </View>
  );
}

/** Without a colour it is a remark. */
export function StripText({ text, color }: { text: string; color?: string }) {
  return <Text style={[styles.text, color !== undefined && { color }]}>{text}</Text>;
}

/** What is left, and at its end what it is a part of. */
export function StripLine({ value, color, note }: { value: string; color?: string; note?: string | null }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.line}>
      <StripText text={value} color={color ?? colors.text} />
      {!!note && <StripText text={note} />}
    </View>
  );
}

export function StripError({
  message,
  busy,
  onRetry,
  tone = 'error',
}: {
  message: string;
  busy: boolean;
  onRetry: () => void;
  tone?: 'error' | 'muted';
}) {
  const { textDestructive, textSecondary } = useUnistyles().theme.colors;
  return (
    <StripFrame>
      <View style={styles.line}>
        <View style={styles.message}>
          <StripText text={message} color={tone === 'error' ? textDestructive : undefined} />
        </View>
        {busy ? (
          <ActivityIndicator size="small" color={textSecondary} />
        ) : (
          <PlainPressable
            feedback="fill"
            hitSlop={8}
            onPress={onRetry}
            style={styles.retry}
            testID="quota-retry"
          >
            <Text style={styles.retryText}>{t('quota.retry')}</Text>
          </PlainPressable>
        )}
      </View>
    </StripFrame>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: {
    gap: ui.space[2],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
    borderTopWidth: 1,
    borderTopColor: theme.colors.divider,
  },
  text: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[3],
  },
  message: { flex: 1, minWidth: 0 },
  retry: {
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  retryText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
}));
