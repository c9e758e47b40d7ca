/** The state of a host plugin's connection: one line, or what the machine has found out point by point. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { PluginAuth, PluginAuthState } from './usePluginAuth';

/** The colours of a plugin's connection are the same in every theme. */
export const CONNECTION_COLORS = { good: '#14b8a6', attention: '#f59e0b', bad: '#ef4444' };
const { good: GOOD, attention: MISSING, bad: FAILED } = CONNECTION_COLORS;
const UNDER_WAY = '#38bdf8';

type Look = { icon: IconName; color?: string; text: () => string };

const LOOKS: Record<PluginAuthState, Look> = {
  checking: { icon: 'sync-outline', color: UNDER_WAY, text: () => t('skills.pluginAuthChecking') },
  connected: { icon: 'checkmark-circle-outline', color: GOOD, text: () => t('skills.pluginAuthConnected') },
  disconnected: { icon: 'ellipse-outline', color: MISSING, text: () => t('skills.pluginAuthDisconnected') },
  launched: { icon: 'open-outline', color: UNDER_WAY, text: () => t('skills.pluginAuthLaunched') },
  failed: { icon: 'alert-circle-outline', color: FAILED, text: () => t('skills.pluginAuthFailed') },
  unknown: { icon: 'help-circle-outline', text: () => t('skills.pluginAuthUnknown') },
};

export function PluginAuthStatusRow({
  auth: { state, status, message },
  installed,
  enabled,
  pointColors = { good: GOOD, missing: MISSING },
}: {
  auth: PluginAuth;
  installed: boolean;
  enabled: boolean;
  pointColors?: { good: string; missing: string };
}) {
  const { colors } = useUnistyles().theme;
  if (!status) {
    const { icon, color: own, text } = LOOKS[state];
    const color = own ?? colors.textSecondary;
    return (
      <View style={styles.line} testID="plugin-auth-status">
        <Icon name={icon} size={16} color={color} />
        <Text style={[styles.text, { color: inkOf(color, colors) }]}>
          <Text style={semiBoldText()}>{text()}</Text>
          {!!message && ` · ${message}`}
        </Text>
      </View>
    );
  }
  const points = [
    [t('skills.pluginStateInstalled'), status.installed ?? installed],
    [t('skills.pluginStateEnabled'), status.enabled ?? enabled],
    [t('skills.pluginStateAuthenticated'), status.authenticated ?? status.status === 'connected'],
    [t('skills.pluginStateReachable'), status.reachable ?? status.success === true],
  ] as const;
  return (
    <View style={styles.points} testID="plugin-auth-status">
      {points.map(([label, isGood]) => {
        const color = isGood ? pointColors.good : pointColors.missing;
        return (
          <View key={label} style={styles.line}>
            <Icon name={isGood ? 'checkmark-circle-outline' : 'ellipse-outline'} size={16} color={color} />
            <Text style={[styles.text, { color: inkOf(color, colors) }]}>{label}</Text>
          </View>
        );
      })}
      {!!message && <FailureText>{message}</FailureText>}
    </View>
  );
}

const styles = StyleSheet.create({
  points: { gap: ui.space[1] },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  text: { ...ui.type.bodySmall, flexShrink: 1 },
});
