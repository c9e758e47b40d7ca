/**
 * The details of an entry in a persona's activity: its result, the memory that it changed, and the steps of its thread.
 */
import { memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useToolDetails } from '@/components/chat/list/useToolDetails';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { useOpenWobbaThread } from '@/components/navigation/conversationRelations';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { dayAndTimeLabel } from '@/sync/personas/activity/dayLabels';
import { type ActivityStep, stepsFromMessages } from '@/sync/personas/activity/threadActivity';
import type { MemoryActivityItem } from '@/sync/personas/memory/memoryRecords';
import { useSessionTimeline } from '@/sync/store/transcriptHooks';
import { mergeToolGroupDetails } from '@/sync/transcript/items/toolDetails';
import { isRunningTool, persistedUnitsOf } from '@/sync/transcript/items/toolGroup';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { DetailSheet } from '../detail/DetailSheet';
import { StatusPill } from '../detail/detailParts';

const STEPS_AT_ONCE = 30;

export type ActivityDetailProps = {
  item: MemoryActivityItem;
  wobbaId: string;
  onClose: () => void;
  /** Closes the panels that cover the thread. */
  onOpenThread: () => void;
};

export function ActivityDetail({ item, wobbaId, onClose, onOpenThread }: ActivityDetailProps) {
  const { colors } = useUnistyles().theme;
  const openThread = useOpenWobbaThread();
  const sessionId = item.sessionId ?? '';
  const { messages, isLoaded } = useThreadMessages(sessionId);
  const steps = stepsFromMessages(messages);
  const drawnSteps = useGrowingCount(steps.length, STEPS_AT_ONCE);
  return (
    <DetailSheet
      top={<StatusPill status={item.status} />}
      title={item.title || t('i18nFinal.thread')}
      onClose={onClose}
      testID="activity-detail"
    >
      {!!item.summary && item.summary !== item.body && <Text style={styles.summary}>{item.summary}</Text>}
      <Text style={styles.caption}>{dayAndTimeLabel(item.atMs)}</Text>
      {!!item.body && (
        <View style={styles.body}>
          <MarkdownView markdown={item.body} />
        </View>
      )}
      {item.pages.length > 0 && (
        <>
          <SectionHeading inset="none" title={t('i18nWobba.changedTopics')} titleStyle={styles.heading} />
          {item.pages.map((page) => (
            <Text key={page} style={styles.summary}>{`· ${page}`}</Text>
          ))}
        </>
      )}
      {!isLoaded && <ActivityIndicator size="small" color={colors.textSecondary} style={styles.waiting} />}
      {steps.length > 0 && (
        <>
          <SectionHeading
            inset="none"
            title={`${t('i18nWobba.stepsPrefix')}${steps.length}`}
            titleStyle={styles.heading}
          />
          {steps.slice(0, drawnSteps).map((step) => (
            <StepRow key={step.id} step={step} />
          ))}
        </>
      )}
      {!!sessionId && (
        <Button
          variant="secondary"
          size="large"
          leading={<Icon name="chatbubbles-outline" size={18} color={colors.text} />}
          label={t('i18nWobba.openThread')}
          onPress={() => {
            onOpenThread();
            openThread(wobbaId, sessionId);
          }}
          style={styles.open}
          testID="activity-open-thread"
        />
      )}
    </DetailSheet>
  );
}

/** The messages of a thread, including the results of its tools. An empty id has no messages. */
function useThreadMessages(sessionId: string) {
  const { messages, isLoaded } = useSessionTimeline(sessionId);
  const finished = messages.filter((message) => message.kind === 'tool-call' && !isRunningTool(message));
  const { details } = useToolDetails(sessionId, finished.length > 0 ? persistedUnitsOf(finished) : null);
  return { messages: mergeToolGroupDetails(messages, details), isLoaded };
}

/** Memoized by content, since each message of the thread creates all steps anew. */
const StepRow = memo(function StepRow({ step: { label, state, result, detail } }: { step: ActivityStep }) {
  const { colors } = useUnistyles().theme;
  const [expanded, setExpanded] = useState(false);
  const hasMore = detail.length > result.length;
  return (
    <View style={styles.step}>
      <PlainPressable
        onPress={hasMore ? () => setExpanded(!expanded) : undefined}
        aria-expanded={hasMore ? expanded : undefined}
        style={styles.stepHead}
        testID="activity-step"
      >
        <StepIcon state={state} />
        <View style={styles.stepTexts}>
          <Text style={styles.stepLabel}>{label}</Text>
          {!expanded && !!result && (
            <Text numberOfLines={1} style={styles.caption}>
              {result}
            </Text>
          )}
        </View>
        {hasMore && (
          <Icon name={expanded ? 'chevron-up' : 'chevron-down'} size={16} color={colors.textSecondary} />
        )}
      </PlainPressable>
      {expanded && (
        <Text selectable style={[styles.caption, styles.stepDetail]}>
          {detail}
        </Text>
      )}
    </View>
  );
}, plainDataEqual);

function StepIcon({ state }: Pick<ActivityStep, 'state'>) {
  const { colors } = useUnistyles().theme;
  switch (state) {
    case 'error':
      return <Icon name="close-circle" size={STEP_ICON_SIZE} color={colors.warningCritical} />;
    case 'running':
      return <Icon name="ellipse-outline" size={STEP_ICON_SIZE} color={colors.textSecondary} />;
    case 'completed':
      return <Icon name="checkmark-circle" size={STEP_ICON_SIZE} color={colors.success} />;
  }
}

const STEP_ICON_SIZE = 18;

const styles = StyleSheet.create((theme) => ({
  summary: { ...ui.type.secondary, color: theme.colors.textSecondary },
  heading: { textTransform: 'none' },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
  body: {
    marginTop: ui.space[2],
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[4],
    // In the dark theme, the raised surface looks the same as the page.
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHigh,
  },
  waiting: { alignSelf: 'center', marginVertical: ui.space[4] },
  step: { gap: ui.space[1] },
  stepHead: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3], paddingVertical: ui.space[1] },
  stepTexts: { flex: 1, minWidth: 0 },
  stepLabel: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  stepDetail: { paddingLeft: STEP_ICON_SIZE + ui.space[3] },
  open: { marginTop: ui.space[4] },
}));
