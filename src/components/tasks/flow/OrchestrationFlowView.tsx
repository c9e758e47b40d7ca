/** A graph of a flow: its steps from top to bottom, connected by edges. */
import { ScrollView, View } from 'react-native';
import Svg, { G, Path, Polygon } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useNavigateToSession } from '@/components/navigation/useNavigateToSession';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import {
  buildLayout,
  countNodes,
  NODE_HEIGHT,
  NODE_WIDTH,
  type OrchestrationFlow,
  type PlacedNode,
} from '@/sync/tasks/orchestrationFlow';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldMono, semiBoldText } from '@/theme/typography';
import { type FlowPath, faded, flowPaths, flowStatusColor, flowStatusIcon } from './flowLook';

const LINE_WIDTH = 1.5;
const DASHES = '6 3';
const STATUS_ICON_SIZE = 16;

export function OrchestrationFlowView({ flow }: { flow: OrchestrationFlow }) {
  const openSession = useNavigateToSession();
  if (flow.nodes.length === 0) return null;
  const layout = buildLayout(flow);
  const { width, height } = layout;
  return (
    <View testID="orchestration-graph">
      <ContentColumn padded={false} style={styles.header}>
        <Text numberOfLines={1} style={styles.title}>
          {flow.title}
        </Text>
        <View style={styles.pill}>
          <Text style={styles.pillText}>{`${countNodes(flow, 'completed')}/${flow.nodes.length}`}</Text>
        </View>
      </ContentColumn>
      <ScrollView horizontal contentContainerStyle={styles.canvas}>
        <View style={{ width, height }}>
          <Svg width={width} height={height} style={StyleSheet.absoluteFill}>
            {flowPaths(layout, flow.edges).map((path) => (
              <Way key={path.key} path={path} />
            ))}
          </Svg>
          {layout.nodes.map((placed) => (
            <Step key={placed.node.id} {...placed} onOpen={openSession} />
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

function Way({ path: { kind, curve, arrowhead } }: { path: FlowPath }) {
  const { status, warningCritical } = useUnistyles().theme.colors;
  return (
    <G>
      <Path
        d={curve}
        fill="none"
        stroke={kind === 'plain' ? status.default : warningCritical}
        strokeWidth={LINE_WIDTH}
        strokeDasharray={kind === 'plain' ? undefined : DASHES}
        opacity={kind === 'retry' ? 0.4 : 0.5}
      />
      <Polygon points={arrowhead} fill={kind === 'retry' ? warningCritical : status.default} opacity={0.6} />
    </G>
  );
}

function Step({ node, x, y, onOpen }: PlacedNode & { onOpen: (sessionId: string) => void }) {
  const { colors } = useUnistyles().theme;
  const color = flowStatusColor(node.status, colors);
  const ink = { color: inkOf(color, colors) };
  const icon = flowStatusIcon(node.status);
  const { sessionId, iteration: current, maxIterations: max } = node;
  return (
    <PlainPressable
      onPress={sessionId ? () => onOpen(sessionId) : undefined}
      style={[
        styles.step,
        { left: x, top: y, borderColor: faded(color, 0.25), backgroundColor: faded(color, 0.0625) },
      ]}
      testID={`flow-step-${node.id}`}
    >
      {node.status === 'running' ? (
        <ActivityIndicator size="small" color={color} style={styles.spinner} />
      ) : (
        icon && <Icon name={icon} size={STATUS_ICON_SIZE} color={color} />
      )}
      <View style={styles.words}>
        <Text numberOfLines={1} style={[styles.label, ink]}>
          {node.label}
        </Text>
        {current !== undefined && max !== undefined && (
          <Text numberOfLines={1} style={[styles.iteration, ink]}>
            {t('orchestration.iteration', { current, max })}
          </Text>
        )}
      </View>
      {sessionId && <Icon name="chevron-forward" size={14} color={color} />}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingTop: ui.space[2],
  },
  title: { ...ui.type.bodySmall, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  pill: {
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  pillText: { ...ui.type.caption, color: theme.colors.textSecondary },
  canvas: { flexGrow: 1, justifyContent: 'center' },
  step: {
    position: 'absolute',
    width: NODE_WIDTH,
    height: NODE_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.control,
  },
  spinner: { width: STATUS_ICON_SIZE },
  words: { flex: 1, minWidth: 0 },
  // Using a colour of the theme makes the style runtime update the font with the theme.
  label: { ...ui.type.caption, ...semiBoldMono(), color: theme.colors.text },
  iteration: ui.type.caption,
}));
