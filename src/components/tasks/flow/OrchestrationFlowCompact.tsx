/** A summary of a flow in three lines: its title, its progress, and a dot for each step. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { StatusDot } from '@/components/ui/StatusDot';
import { StatusText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { countNodes, type OrchestrationFlow } from '@/sync/tasks/orchestrationFlow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { flowStatusColor } from './flowLook';

export function OrchestrationFlowCompact({ flow }: { flow: OrchestrationFlow }) {
  const { colors } = useUnistyles().theme;
  const { nodes, title } = flow;
  const running = countNodes(flow, 'running');
  const failed = countNodes(flow, 'failed');
  return (
    <Surface tone="muted" padding={3} style={styles.card} testID="orchestration-compact">
      <View style={styles.line}>
        <Icon name="git-network-outline" size={16} color={colors.textSecondary} />
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
      </View>
      <View style={styles.line}>
        <Text style={[styles.count, styles.quiet]}>
          {t('orchestration.completedCount', { count: countNodes(flow, 'completed'), total: nodes.length })}
        </Text>
        {running > 0 && (
          <StatusText tone="busy" textStyle={styles.count}>
            {t('orchestration.runningCount', { count: running })}
          </StatusText>
        )}
        {failed > 0 && (
          <StatusText tone="error" textStyle={styles.count}>
            {t('orchestration.failedCount', { count: failed })}
          </StatusText>
        )}
      </View>
      {nodes.length > 0 && (
        <View style={styles.dots}>
          {nodes.map(({ id, status }) => (
            <StatusDot key={id} color={flowStatusColor(status, colors)} size={8} />
          ))}
        </View>
      )}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[1] },
  line: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', columnGap: ui.space[2] },
  title: { ...ui.type.bodySmall, ...semiBoldText(), flex: 1, color: theme.colors.text },
  count: ui.type.caption,
  quiet: { color: theme.colors.textSecondary },
  dots: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[1], marginTop: ui.space[1] },
}));
