/** A dialog that lists the background work of a conversation. */
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useNowTicker } from '@/hooks/useNowTicker';
import { useWindowValue } from '@/hooks/useWindowValue';
import { type BackgroundWorkItem, machineStopRun, workItemRunId } from '@/sync/ops/workItems';
import type { OrchestrationFlow } from '@/sync/tasks/orchestrationFlow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { nowOf } from '@/utils/otherClocks';
import { OrchestrationFlowCompact } from '../flow/OrchestrationFlowCompact';
import { useWorkItems } from './useWorkItems';
import { WorkItemRow } from './WorkItemRow';

export type WorkItemsModalProps = {
  machineId: string;
  sessionId: string;
  orchestrationFlow?: OrchestrationFlow | null;
  onOpenThread?: (threadId: string) => void;
  onClose: () => void;
  /** Called after each refresh that the user starts here. */
  onRefresh?: () => Promise<void>;
};

const TIMES_REFRESH_MS = 30_000;
const MAX_WIDTH = 500;
const LIST_MAX_HEIGHT = 400;

export function WorkItemsModal({
  machineId,
  sessionId,
  orchestrationFlow,
  onOpenThread,
  onClose,
  onRefresh,
}: WorkItemsModalProps) {
  const { colors } = useUnistyles().theme;
  const width = useWindowValue((window) => Math.min(window.width * 0.9, MAX_WIDTH));
  const maxHeight = useWindowValue((window) => window.height * 0.8);
  const { workItems, loading, loadedOnce, error, refresh } = useWorkItems(machineId, sessionId);
  const stopping = useAction({ parallelRows: true });
  const running = workItems.filter(({ status }) => status === 'running').length;
  const nowMs = nowOf(machineId, useNowTicker(true, TIMES_REFRESH_MS));

  const refreshAll = async () => {
    await refresh();
    await onRefresh?.();
  };
  const stop = (item: BackgroundWorkItem) => {
    const runId = workItemRunId(item);
    const end = async () => {
      const answer = runId && (await machineStopRun(machineId, runId));
      await refreshAll();
      return answer;
    };
    void stopping.run(end, { row: item.id });
  };

  return (
    <Surface
      border
      padding={0}
      style={[
        styles.dialog,
        { width, maxHeight, shadowColor: colors.shadow.color, shadowOpacity: colors.shadow.opacity },
      ]}
      testID="work-items-modal"
    >
      <View style={styles.header}>
        <View style={styles.headings}>
          <View style={styles.titleLine}>
            <Text accessibilityRole="header" style={styles.title}>
              {t('i18nWobba.workItems')}
            </Text>
            {running > 0 && (
              <View style={styles.pill}>
                <Text style={styles.pillText}>{running}</Text>
              </View>
            )}
          </View>
          {loadedOnce && (
            <Text style={styles.summary} testID="work-items-summary">
              {workItems.length === 0
                ? t('i18nWobba.noBackground')
                : t('i18nWobba.workItemCount', { count: workItems.length })}
            </Text>
          )}
        </View>
        {loading ? (
          <ActivityIndicator size="small" color={colors.textSecondary} style={styles.refreshing} />
        ) : (
          <IconButton
            icon="refresh"
            label={t('i18nSettings.refresh')}
            color={colors.textSecondary}
            onPress={() => void refreshAll()}
            testID="work-items-refresh"
          />
        )}
      </View>
      <ScrollView style={styles.list} contentContainerStyle={styles.rows}>
        {orchestrationFlow && <OrchestrationFlowCompact flow={orchestrationFlow} />}
        {error && (
          <LoadErrorState
            variant="banner"
            error={error}
            onRetry={() => void refreshAll()}
            retrying={loading}
          />
        )}
        {loadedOnce && !error && workItems.length === 0 && (
          <View style={styles.empty} testID="work-items-empty">
            <Icon name="checkmark-circle-outline" size={40} color={colors.textSecondary} />
            <Text style={styles.summary}>{t('i18nWobba.emptyBackground')}</Text>
          </View>
        )}
        {workItems.map((item) => (
          <WorkItemRow
            key={`${item.kind}-${item.id}`}
            item={item}
            nowMs={nowMs}
            isStopping={stopping.isBusy(item.id)}
            onOpenThread={onOpenThread}
            onStop={() => stop(item)}
          />
        ))}
      </ScrollView>
      <View style={styles.footer}>
        <Button
          label={t('i18nWobba.close')}
          size="compact"
          variant="secondary"
          onPress={onClose}
          testID="work-items-close"
        />
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  dialog: {
    overflow: 'hidden',
    borderRadius: ui.radius.dialog,
    shadowOffset: { width: 0, height: 8 },
    shadowRadius: 24,
    elevation: 12,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[5],
    paddingTop: ui.space[4],
    paddingBottom: ui.space[2],
  },
  headings: { flex: 1, minWidth: 0 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  pill: {
    minWidth: ui.space[5],
    alignItems: 'center',
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.accent.base,
  },
  pillText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.accent.on },
  summary: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  refreshing: { width: ui.control.compact, height: ui.control.compact },
  list: { flexGrow: 0, flexShrink: 1, maxHeight: LIST_MAX_HEIGHT },
  rows: { gap: ui.space[1], paddingHorizontal: ui.space[2] },
  empty: { alignItems: 'center', gap: ui.space[2], paddingVertical: ui.space[8] },
  footer: { alignItems: 'flex-end', paddingHorizontal: ui.space[5], paddingVertical: ui.space[3] },
}));
