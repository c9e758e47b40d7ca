/** The banners above a transcript. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { onDemand } from '@/components/ui/onDemand';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { useMachine } from '@/sync/store/machineHooks';
import type { OrchestrationFlow } from '@/sync/tasks/orchestrationFlow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const OrchestrationFlowView = onDemand(
  async () => (await import('@/components/tasks/flow/OrchestrationFlowView')).OrchestrationFlowView,
);

/** Warns that newer messages may be missing. */
export function RelayErrorBanner({
  relayError,
  machineId,
  onRetry,
}: {
  relayError: string | null;
  machineId: string | undefined;
  onRetry: () => void;
}) {
  const { warning } = useUnistyles().theme.colors.box;
  const machine = useMachine(machineId);
  const isOffline = relayError === 'machine_offline';
  const text = isOffline
    ? t('i18nWobba.machineOffline', {
        name: machine ? getMachineDisplayName(machine) : t('i18nWobba.machine'),
      })
    : t(relayError === 'request_timeout' ? 'i18nWobba.messageLoadTimeout' : 'i18nWobba.messageLoadFailed');
  return (
    <View role="alert" style={styles.banner} testID="relay-error">
      <ContentColumn padded={false} style={styles.row}>
        <Icon
          name={isOffline ? 'cloud-offline-outline' : 'alert-circle-outline'}
          size={16}
          color={warning.text}
        />
        <Text style={styles.text}>{text}</Text>
        {!isOffline && (
          <PlainPressable hitSlop={ui.space[2]} onPress={onRetry}>
            <Text style={styles.retry}>{t('i18nWobba.retry')}</Text>
          </PlainPressable>
        )}
      </ContentColumn>
    </View>
  );
}

/** The progress of the persona's work. A press shows its steps. */
export function OrchestrationFlowHeader({ flow }: { flow: OrchestrationFlow }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const [isExpanded, setExpanded] = useState(false);
  const completed = flow.nodes.filter(({ status }) => status === 'completed').length;
  return (
    <View style={styles.flow}>
      <PlainPressable
        aria-expanded={isExpanded}
        feedback="fill"
        onPress={() => setExpanded(!isExpanded)}
        testID="orchestration-flow"
      >
        <ContentColumn padded={false} style={[styles.row, styles.flowRow]}>
          <Icon name="git-network-outline" size={16} color={textSecondary} />
          <Text numberOfLines={1} style={styles.flowTitle}>
            {flow.title}
          </Text>
          <Text style={styles.count}>
            {completed}/{flow.nodes.length}
          </Text>
          <Icon name={isExpanded ? 'chevron-up' : 'chevron-down'} size={16} color={textSecondary} />
        </ContentColumn>
      </PlainPressable>
      {isExpanded && (
        <ScrollView style={styles.flowSteps}>
          <OrchestrationFlowView flow={flow} />
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  banner: { paddingVertical: ui.space[2], backgroundColor: theme.colors.box.warning.background },
  row: { paddingHorizontal: ui.space[4], flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  text: { ...ui.type.label, flex: 1, color: theme.colors.ink.box.warning.text },
  flow: { borderBottomWidth: StyleSheet.hairlineWidth, borderColor: theme.colors.divider },
  flowRow: { minHeight: ui.control.default },
  flowTitle: { ...ui.type.label, ...semiBoldText(), flex: 1, color: theme.colors.text },
  count: { ...ui.type.label, fontVariant: ['tabular-nums'], color: theme.colors.textSecondary },
  // A long flow must leave room for the conversation.
  flowSteps: { maxHeight: 280 },
  retry: {
    ...ui.type.label,
    textDecorationLine: 'underline',
    color: theme.colors.ink.box.warning.text,
  },
}));
