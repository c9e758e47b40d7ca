import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import type { DiskPressure } from '@/sync/machines/diskPressure';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { sendDiskCleanupRequest } from './diskCleanupRequest';
import { diskPressureTitle, diskSize } from './diskPressure';

/** These colours are the same in every theme. */
const COLORS = { notice: '#B08800', urgent: '#E8710A', critical: '#D93025' };
const WHITE = '#FFFFFF';

export function DiskPressureCard({
  machineId,
  mainThreadId,
  pressure,
  onOpenStorage,
  onDismiss,
}: {
  machineId: string;
  mainThreadId?: string | null;
  pressure: DiskPressure;
  onOpenStorage?: () => void;
  onDismiss: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const { busy: sending, run } = useAction({ key: machineId });
  const askAgent = () => {
    if (!mainThreadId) return;
    void run(() => sendDiskCleanupRequest(machineId, mainThreadId, pressure), {
      onDone: () => Modal.alert(t('storage.diskPressureRequestSent')),
      failureTitle: t('storage.diskPressureRequestFailed'),
    });
  };

  const { level, worst, simulated } = pressure;
  if (level === 'ok') return null;
  const color = COLORS[level];
  return (
    <ContentColumn>
      <View style={[styles.card, { borderColor: color }]} testID="disk-pressure-banner">
        <View style={styles.row}>
          <Icon name="warning-outline" size={18} color={color} />
          {/* Screen readers announce only the title, since the free space below changes all the time. */}
          <Text accessibilityRole="alert" style={[styles.title, { color: inkOf(color, colors) }]}>
            {diskPressureTitle(level)}
          </Text>
          {simulated && <Text style={styles.tag}>{t('storage.diskPressureSimulated')}</Text>}
        </View>
        {worst && (
          <Text style={styles.body}>
            {t('storage.diskPressureBody', { disk: worst.label, free: diskSize(worst.freeBytes) })}
          </Text>
        )}
        <View style={styles.row}>
          {!!mainThreadId && (
            <Button
              label={t('storage.diskPressureAskAi')}
              size="compact"
              loading={sending}
              onPress={askAgent}
              style={[{ backgroundColor: color }, sending && styles.sending]}
              textStyle={{ color: WHITE }}
            />
          )}
          {onOpenStorage && (
            <Button
              label={t('storage.diskPressureOpenStorage')}
              variant="ghost"
              size="compact"
              onPress={onOpenStorage}
            />
          )}
          <Button
            label={t('storage.diskPressureDismiss')}
            variant="ghost"
            size="compact"
            onPress={onDismiss}
          />
        </View>
      </View>
    </ContentColumn>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: ui.space[2],
    marginVertical: ui.space[2],
    padding: ui.space[3],
    borderWidth: 1,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surface,
  },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
  },
  sending: { opacity: 0.6 },
  title: { ...ui.type.label, ...semiBoldText(), flexShrink: 1 },
  tag: { ...ui.type.caption, color: theme.colors.textSecondary },
  body: { ...ui.type.secondary, color: theme.colors.text },
}));
