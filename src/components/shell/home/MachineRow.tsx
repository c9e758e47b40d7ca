/*
 * Draws one machine as a card with its name, its platform if known, and whether it is online.
 */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { isMachineOnline } from '@/utils/machineUtils';

export function MachineRow({ machine }: { machine: Machine }) {
  // Worked out once per drawing, so the dot and the label can't disagree.
  const online = isMachineOnline(machine);
  // Metadata may be missing, and the empty object then leaves all three names undefined. The title
  // skips empty values too: a `displayName` of `''` with the host `desk` shows `desk`, and with
  // neither the machine's id is shown.
  const { displayName, host, platform } = machine.metadata ?? {};
  return (
    <View style={styles.card} testID={`machine-${machine.id}`}>
      <View style={styles.names}>
        <Text style={styles.name} numberOfLines={1}>
          {displayName || host || machine.id}
        </Text>
        {platform && <Text style={styles.platform}>{platform}</Text>}
      </View>
      <View style={[styles.dot, online && styles.dotOnline]} />
      <Text style={styles.status}>{t(online ? 'status.online' : 'status.offline')}</Text>
    </View>
  );
}

/**
 * `dotOnline` replaces only the colour of `dot`, so it has to follow it in the style list.
 */
const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  names: { flex: 1 },
  name: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  platform: { ...ui.type.caption, color: theme.colors.textSecondary },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: theme.colors.status.disconnected },
  dotOnline: { backgroundColor: theme.colors.status.connected },
  status: { ...ui.type.label, color: theme.colors.textSecondary },
}));
