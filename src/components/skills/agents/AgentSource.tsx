/** Where an agent's definition lives: its icon, its colours and its name. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import type { Theme } from '@/theme/themeTypes';
import { semiBoldText } from '@/theme/typography';

type SourceLook = { label: string; icon: IconName; color: string; background: string };

function lookOf(source: string, colors: Theme['colors']): SourceLook {
  switch (source) {
    case 'workspace':
      return {
        label: t('agent.sourceWorkspace'),
        icon: 'folder-outline',
        color: colors.text,
        background: colors.surfaceSelected,
      };
    case 'global':
      return {
        label: t('agent.sourceGlobal'),
        icon: 'globe-outline',
        color: colors.status.connected,
        background: colors.surfaceHigh,
      };
    default:
      return {
        label: t('agent.sourceBuiltin'),
        icon: 'cube-outline',
        color: colors.textSecondary,
        background: colors.surfaceHigh,
      };
  }
}

export function AgentSourceTile({ source }: { source: string }) {
  const { icon, color, background } = lookOf(source, useUnistyles().theme.colors);
  return (
    <View style={[styles.tile, { backgroundColor: background }]}>
      <Icon name={icon} size={18} color={color} />
    </View>
  );
}

export function AgentSourceBadge({ source }: { source: string }) {
  const { colors } = useUnistyles().theme;
  const { label, color, background } = lookOf(source, colors);
  return (
    <View style={[styles.badge, { backgroundColor: background }]}>
      <Text style={[styles.label, { color: inkOf(color, colors) }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  badge: {
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
  },
  label: { ...ui.type.caption, ...semiBoldText() },
});
