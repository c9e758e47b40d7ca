/** Shown by any screen whose data failed to load: the kind of failure, and a button to try again. */
import { memo, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { classifyLoadError, loadErrorText } from '@/utils/loadError';
import { ActivityIndicator } from './ActivityIndicator';
import { Icon } from './icons/Icon';
import { LOAD_ERROR_VIEWS } from './loadErrorViews';
import { Text } from './Text';
import { useInactiveButton } from './useInactiveButton';

const TEXT_MAX_WIDTH = 420;

export type LoadErrorStateProps = {
  error: unknown;
  /** If it returns a promise, the view shows as retrying until that settles. */
  onRetry: () => unknown;
  /** When given, it alone decides whether the view shows as retrying. */
  retrying?: boolean;
  variant?: 'page' | 'banner';
  /** The title for a failure of unknown kind. */
  humanMessage?: string;
};

export const LoadErrorState = memo(function LoadErrorState({
  error,
  onRetry,
  retrying,
  variant = 'page',
  humanMessage,
}: LoadErrorStateProps) {
  const { colors } = useUnistyles().theme;
  const [expanded, setExpanded] = useState(false);
  const [pending, setPending] = useState(false);
  const errorClass = classifyLoadError(error);
  const { icon, title, hint } = LOAD_ERROR_VIEWS[errorClass];
  const details = loadErrorText(error);
  const busy = retrying ?? pending;
  const button = useRef<View>(null);
  const disabledProp = useInactiveButton(button, busy);
  const page = variant === 'page';
  const buttonTint = page ? colors.surface : colors.text;

  const retry = () => {
    const outcome = onRetry();
    if (!(outcome instanceof Promise)) return;
    setPending(true);
    // A new failure arrives through the caller's props.
    const settle = () => setPending(false);
    outcome.then(settle, settle);
  };

  return (
    <View role="alert" style={page ? styles.page : styles.banner} testID="load-error">
      <View style={page ? styles.pageHead : styles.bannerHead}>
        <Icon name={icon} size={page ? 36 : 18} color={colors.textSecondary} />
        <View style={styles.texts}>
          <Text
            {...(page && { accessibilityRole: 'header', 'aria-level': 2 })}
            style={[styles.title, page && styles.centered]}
          >
            {(errorClass === 'failed' && humanMessage) || t(title)}
          </Text>
          <Text style={[styles.hint, page && styles.centered]}>{t(hint)}</Text>
        </View>
      </View>
      <View style={styles.actions}>
        <Pressable
          ref={button}
          accessibilityRole="button"
          accessibilityLabel={t('loadError.retry')}
          aria-busy={busy}
          disabled={disabledProp}
          hitSlop={6}
          onPress={busy ? undefined : retry}
          style={({ pressed }) => [
            styles.retry,
            page ? styles.filled : styles.outlined,
            (pressed || busy) && styles.dimmed,
          ]}
        >
          {busy ? (
            <ActivityIndicator size="small" color={buttonTint} />
          ) : (
            <Icon name="refresh" size={16} color={buttonTint} />
          )}
          <Text style={[styles.retryLabel, { color: buttonTint }]}>
            {t(busy ? 'loadError.retrying' : 'loadError.retry')}
          </Text>
        </Pressable>
        {details !== '' && (
          <Pressable
            accessibilityRole="button"
            aria-expanded={expanded}
            hitSlop={8}
            onPress={() => setExpanded(!expanded)}
          >
            <Text style={styles.hint}>{`${t('loadError.details')} ${expanded ? '▴' : '▾'}`}</Text>
          </Pressable>
        )}
      </View>
      {expanded && details !== '' && (
        <Text selectable style={[styles.details, page && styles.centered]}>
          {details}
        </Text>
      )}
    </View>
  );
});

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: ui.space[4], padding: ui.space[6] },
  banner: {
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    // On a white page, the card's own colour would not stand out.
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.card,
  },
  pageHead: { alignItems: 'center', gap: ui.space[3], maxWidth: TEXT_MAX_WIDTH },
  bannerHead: { flexDirection: 'row', gap: ui.space[2] },
  texts: { flexShrink: 1, gap: ui.space[1] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  centered: { textAlign: 'center', maxWidth: TEXT_MAX_WIDTH },
  actions: { flexDirection: 'row', alignItems: 'center', gap: ui.space[4] },
  retry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.pill,
  },
  filled: { minHeight: ui.control.default, backgroundColor: theme.colors.text },
  outlined: { minHeight: ui.control.compact, borderWidth: 1, borderColor: theme.colors.textSecondary },
  dimmed: { opacity: 0.7 },
  retryLabel: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  details: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
