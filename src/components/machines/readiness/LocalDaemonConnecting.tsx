/** Shown while the daemon on this device is starting. If that fails, it explains why. */
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { type DaemonFailure, describeDaemonFailureKind } from './machineOnboardingState';
import { useDaemonBoot } from './useDaemonBoot';

export function LocalDaemonConnecting() {
  const { failure, retrying, retry } = useDaemonBoot();
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content} testID="local-daemon-connecting">
      {failure ? (
        <FailureCard failure={failure} retrying={retrying} retry={retry} />
      ) : (
        <>
          <ActivityIndicator size="small" />
          <Text style={styles.secondary}>
            {hasLocalDaemon() ? t('i18nAuth.connectingLocal') : t('i18nAuth.connecting')}
          </Text>
        </>
      )}
    </ScrollView>
  );
}

function FailureCard({
  failure: { kind, detail, logTail, logPath },
  retrying,
  retry,
}: {
  failure: DaemonFailure;
  retrying: boolean;
  retry: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const details = [detail, logTail].filter(Boolean).join('\n\n');
  return (
    <View accessibilityRole="alert" style={styles.frame}>
      <Surface tone="grouped" padding={6} style={styles.card}>
        <View style={styles.heading}>
          <Icon name="warning-outline" color={colors.warningCritical} />
          <Text accessibilityRole="header" style={styles.title}>
            {t('startupDiagnostic.daemonFailedTitle')}
          </Text>
        </View>
        <Text style={styles.secondary}>{describeDaemonFailureKind(kind)}</Text>
        {details !== '' && (
          <ScrollView
            style={styles.details}
            contentContainerStyle={styles.detailsContent}
            nestedScrollEnabled
          >
            <Text selectable style={styles.detailsText}>
              {details}
            </Text>
          </ScrollView>
        )}
        {!!logPath && (
          <Text selectable style={styles.logPath}>
            {t('startupDiagnostic.daemonLogPathLabel', { path: logPath })}
          </Text>
        )}
        <Button
          label={
            retrying ? t('startupDiagnostic.daemonRetryingButton') : t('startupDiagnostic.daemonRetryButton')
          }
          leading={
            retrying ? (
              <ActivityIndicator size="small" color={colors.accent.on} />
            ) : (
              <Icon name="refresh" size={18} color={colors.accent.on} />
            )
          }
          onPress={retry}
          style={[styles.retry, retrying && styles.retrying]}
        />
      </Surface>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    padding: ui.space[6],
  },
  secondary: { ...ui.type.secondary, color: theme.colors.textSecondary },
  frame: { width: '100%', maxWidth: 480 },
  card: { gap: ui.space[3] },
  heading: { flexDirection: 'row', gap: ui.space[3] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text, flex: 1 },
  details: { maxHeight: 200, borderRadius: ui.radius.control, backgroundColor: theme.colors.surfaceHighest },
  detailsContent: { padding: ui.space[3] },
  detailsText: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.text },
  logPath: { ...ui.type.caption, color: theme.colors.textSecondary },
  retry: { marginTop: ui.space[2] },
  retrying: { opacity: 0.7 },
}));
