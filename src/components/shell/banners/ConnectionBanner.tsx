/** Informs a signed-in user that the connection to the server is down, why, and what they can do. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useOutage } from '@/hooks/useOutage';
import { apiSocket } from '@/sync/apiSocket';
import { getServerUrl } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { BannerCard } from './Banner';
import { connectionDetailLine, describeConnection } from './describeConnection';
import { useOutageAnnouncement } from './useOutageAnnouncement';

const BUTTON_SLOP = 8;

export function ConnectionBanner({ testID = 'connection-banner' }: { testID?: string }) {
  const { box } = useUnistyles().theme.colors;
  const { isAuthenticated, logout } = useAuth();
  const outage = useOutage();
  useOutageAnnouncement(outage?.detail);
  if (!isAuthenticated || !outage) return null;

  const { detail, now } = outage;
  const { authExpired } = detail;
  const { title, busy } = describeConnection(detail, now);
  const line = connectionDetailLine(detail, now, getServerUrl());
  const action = authExpired ? t('status.signInAgain') : t('status.reconnect');
  return (
    <BannerCard
      testID={testID}
      borderColor={authExpired ? box.error.border : box.warning.border}
      maxWidth={520}
      style={styles.card}
    >
      {busy ? (
        <ActivityIndicator size="small" color={box.warning.border} />
      ) : (
        <Icon
          name={authExpired ? 'log-in-outline' : 'cloud-offline-outline'}
          size={20}
          color={box.warning.border}
        />
      )}
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.title} testID={`${testID}-title`}>
          {title}
        </Text>
        {line !== '' && (
          <Text numberOfLines={2} style={styles.line} testID={`${testID}-detail`}>
            {line}
          </Text>
        )}
      </View>
      <Button
        label={action}
        variant="secondary"
        size="compact"
        disabled={busy}
        hitSlop={BUTTON_SLOP}
        onPress={authExpired ? logout : () => apiSocket.reconnectNow('manual')}
        style={[styles.button, busy && styles.busy]}
        testID={`${testID}-action`}
      />
    </BannerCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  line: { ...ui.type.caption, color: theme.colors.textSecondary },
  button: hitArea(BUTTON_SLOP),
  busy: { opacity: 0.5 },
}));
