import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { buildNetworkDiagnostic } from '@/auth/account/buildNetworkDiagnostic';
import { switchOfficialRegion } from '@/auth/account/signInChoices';
import { Button } from '@/components/ui/Button';
import { touchGap } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { privateDeployment } from '@/config/editionFeatures';
import { OFFICIAL_CLOUD_URLS, type OfficialRegion } from '@/config/officialClouds';
import { useServerUrl } from '@/hooks/useServerUrl';
import { isWebDeployment } from '@/sync/server/serverConfig';
import { getOfficialCloudRegion } from '@/sync/server/serverRegion';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export type NetworkDiagnosticCardProps = {
  error: unknown;
  onRetry?: () => void;
  onSwitchRegion?: (region: OfficialRegion) => void;
  serverUrlOverride?: string;
  testID?: string;
};

/** Explains why the server couldn't be reached, and what may help. Shows nothing for other failures. */
export function NetworkDiagnosticCard({
  error,
  onRetry,
  onSwitchRegion = switchOfficialRegion,
  serverUrlOverride,
  testID = 'network-diagnostic-card',
}: NetworkDiagnosticCardProps) {
  const { theme } = useUnistyles();
  const currentServerUrl = useServerUrl();
  const [detailsOpen, setDetailsOpen] = useState(false);

  const serverUrl = serverUrlOverride || currentServerUrl || OFFICIAL_CLOUD_URLS.cn;
  const diagnostic = buildNetworkDiagnostic({
    error,
    serverUrl,
    regionMode: getOfficialCloudRegion(serverUrl),
    isPrivateDeployment: privateDeployment(),
    isWebDeployment: isWebDeployment(),
  });
  if (!diagnostic) return null;
  const { kind, title, hint, alternateRegion, switchRegionLabel, rawMessage } = diagnostic;

  return (
    <View style={styles.card} accessibilityRole="alert" testID={testID}>
      <View style={styles.head}>
        <Icon
          name={kind === 'proxy-refused' ? 'git-network-outline' : 'cloud-offline-outline'}
          size={ui.type.secondary.lineHeight}
          color={theme.colors.warningCritical}
        />
        <Text style={styles.title} testID={`${testID}-title`}>
          {title}
        </Text>
      </View>
      <Text style={styles.hint} testID={`${testID}-hint`}>
        {hint}
      </Text>
      <Text style={styles.server} testID={`${testID}-server`}>
        {t('startupDiagnostic.targetServerLabel', { server: serverUrl })}
      </Text>
      <View style={styles.actions}>
        {onRetry && (
          <Button
            label={t('startupDiagnostic.retryAction')}
            size="compact"
            onPress={onRetry}
            focusVisibleRing
            testID={`${testID}-retry`}
          />
        )}
        {alternateRegion && (
          <Button
            label={switchRegionLabel}
            variant="secondary"
            size="compact"
            onPress={() => onSwitchRegion(alternateRegion)}
            focusVisibleRing
            testID={`${testID}-switch-region`}
          />
        )}
        <Button
          label={`${t('startupDiagnostic.rawErrorLabel')} ${detailsOpen ? '▴' : '▾'}`}
          variant="ghost"
          size="compact"
          onPress={() => setDetailsOpen(!detailsOpen)}
          focusVisibleRing
          testID={`${testID}-details-toggle`}
        />
      </View>
      {detailsOpen && (
        <Text style={styles.raw} selectable testID={`${testID}-raw`}>
          {rawMessage}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    alignSelf: 'stretch',
    gap: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.warningCritical,
  },
  head: { flexDirection: 'row', gap: ui.space[2] },
  title: { ...ui.type.secondary, ...semiBoldText(), flex: 1 },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  server: { ...ui.type.caption, color: theme.colors.textSecondary },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: touchGap(ui.control.compact, ui.space[2]),
    marginTop: ui.space[1],
  },
  raw: {
    ...ui.type.caption,
    ...Typography.mono(),
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
}));
