/** The building blocks of the quota strips below a conversation's model. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { QuotaText } from '@/components/models/quota/QuotaText';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function StripFrame({ children }: { children: ReactNode }) {
  return (
    <View style={styles.frame} testID="quota-strip">
      {children}
    </View>
  );
}

export function StripText({ text }: { text: string }) {
  return <Text style={styles.text}>{text}</Text>;
}

/** The remaining quota, and at the end what it belongs to. */
export function StripLine({ value, color, note }: { value: string; color?: string; note?: string | null }) {
  return (
    <View style={styles.line}>
      <QuotaText color={color} style={styles.main}>
        {value}
      </QuotaText>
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
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <StripFrame>
      <View style={styles.line}>
        <View style={styles.message}>
          {tone === 'error' ? (
            <FailureText color="textDestructive" style={ui.type.caption}>
              {message}
            </FailureText>
          ) : (
            <StripText text={message} />
          )}
        </View>
        {busy ? (
          <ActivityIndicator size="small" color={textSecondary} />
        ) : (
          <Button
            variant="secondary"
            size="compact"
            label={t('quota.retry')}
            onPress={onRetry}
            testID="quota-retry"
          />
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
  main: { color: theme.colors.text },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[3],
  },
  message: { flex: 1, minWidth: 0 },
}));
