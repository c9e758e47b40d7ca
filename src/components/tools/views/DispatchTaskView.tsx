/** Work that an agent hands to other threads: one task, or several that wait for each other, drawn as a graph. */
import { ScrollView, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { extractDispatchLocation } from '@/sync/personas/texts/dispatchLine';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { asJsonObject, parseJson } from '@/utils/json';
import { ToolSectionView } from '../ToolPieces';
import { inputOf, textIn } from '../toolRule';
import type { ToolViewProps } from '../toolViewTypes';
import { IconLine } from './IconLine';
import {
  buildLayout,
  collectTimeline,
  computeLayers,
  type GraphArrow,
  readGraphTasks,
} from './taskGraphLayout';

const PLAIN_NODE = { width: 120, height: 30 };
const LOCATED_NODE = { width: 168, height: 44 };
const TASKS_AT_ONCE = 100;
/** More characters than five lines can show. A text of megabytes would take long to measure. */
const TEXT_MAX_CHARS = 2000;

export function DispatchTaskView({ tool, messages, metadata }: ToolViewProps) {
  const { task, tasks } = inputOf(tool);
  const result = asJsonObject(typeof tool.result === 'string' ? parseJson(tool.result) : tool.result);
  if (Array.isArray(tasks) && tasks.length === 0) return null;
  const location = extractDispatchLocation(tool.input, null, metadata?.homeDir);
  const threadId = textIn(result.session_id);
  return (
    <ToolSectionView>
      <View style={styles.column}>
        {Array.isArray(tasks) ? (
          <>
            <Counts total={result.total_tasks} parallel={result.root_tasks_started} />
            <TaskGraph tasks={tasks} />
          </>
        ) : (
          <>
            {typeof task === 'string' && (
              <Text numberOfLines={3} style={styles.task}>
                {task.slice(0, TEXT_MAX_CHARS)}
              </Text>
            )}
            {!!location && <IconLine icon="folder-outline" text={location} textStyle={styles.mono} />}
            {!!threadId && <IconLine icon="link-outline" text={threadId} textStyle={styles.mono} />}
          </>
        )}
        {collectTimeline(messages).map((text, index) => (
          <Text key={index} numberOfLines={5} style={styles.said}>
            {text.slice(0, TEXT_MAX_CHARS)}
          </Text>
        ))}
      </View>
    </ToolSectionView>
  );
}

function Counts({ total, parallel }: { total: unknown; parallel: unknown }) {
  const { colors } = useUnistyles().theme;
  if (typeof total !== 'number' && typeof parallel !== 'number') return null;
  return (
    <View style={styles.counts}>
      {typeof total === 'number' && (
        <Count
          icon="list-outline"
          color={colors.textSecondary}
          text={t('tools.dispatchTaskCount', { count: total })}
        />
      )}
      {typeof parallel === 'number' && (
        <Count
          icon="play"
          color={colors.success}
          text={t('tools.dispatchParallelCount', { count: parallel })}
        />
      )}
    </View>
  );
}

function Count({ icon, color, text }: { icon: IconName; color: string; text: string }) {
  return (
    <View style={styles.count}>
      <Icon name={icon} size={12} color={color} />
      <Text style={styles.countText}>{text}</Text>
    </View>
  );
}

function TaskGraph({ tasks }: { tasks: readonly unknown[] }) {
  const { colors } = useUnistyles().theme;
  const read = readGraphTasks(tasks);
  const node = read.some(({ location }) => location) ? LOCATED_NODE : PLAIN_NODE;
  const graph = buildLayout(computeLayers(read), node);
  const drawn = useGrowingCount(graph.tasks.length, TASKS_AT_ONCE);
  if (graph.tasks.length === 0) return null;
  const nodes = graph.tasks.slice(0, drawn);
  const colorOf = (isRoot: boolean) => (isRoot ? colors.text : colors.textSecondary);
  return (
    <ScrollView horizontal contentContainerStyle={{ width: graph.width, height: graph.height }}>
      <Svg width={graph.width} height={graph.height} aria-hidden>
        {graph.arrows.map((arrow, index) => (
          <Arrow key={index} arrow={arrow} node={node} />
        ))}
        {nodes.map(({ x, y, dependsOn }, index) => {
          const color = colorOf(dependsOn.length === 0);
          return (
            <Rect
              key={index}
              x={x}
              y={y}
              {...node}
              rx={ui.radius.control}
              fill={color}
              fillOpacity={0x14 / 0xff}
              stroke={color}
              strokeOpacity={0x50 / 0xff}
              strokeWidth={StyleSheet.hairlineWidth}
            />
          );
        })}
      </Svg>
      {nodes.map(({ id, x, y, dependsOn, location }, index) => (
        <View key={index} style={[styles.node, node, { left: x, top: y }]}>
          <Text numberOfLines={1} style={[styles.nodeId, { color: colorOf(dependsOn.length === 0) }]}>
            {id}
          </Text>
          {!!location && (
            <Text numberOfLines={1} style={styles.nodeLocation}>
              {location}
            </Text>
          )}
        </View>
      ))}
    </ScrollView>
  );
}

/** A curve from the middle of one node's lower edge to the middle of the other's upper edge. */
function Arrow({ arrow: { from, to }, node }: { arrow: GraphArrow; node: typeof PLAIN_NODE }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const [startX, endX] = [from.x + node.width / 2, to.x + node.width / 2];
  const startY = from.y + node.height;
  const bendY = (startY + to.y) / 2;
  return (
    <>
      <Path
        d={`M${startX} ${startY}C${startX} ${bendY} ${endX} ${bendY} ${endX} ${to.y}`}
        fill="none"
        stroke={textSecondary}
        strokeOpacity={0.4}
        strokeWidth={1.5}
      />
      <Path d={`M${endX} ${to.y}l-3-8h6z`} fill={textSecondary} fillOpacity={0.5} />
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { gap: ui.space[2] },
  task: { ...ui.type.bodySmall, color: theme.colors.text },
  mono: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  said: {
    ...ui.type.label,
    paddingLeft: ui.space[2],
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: theme.colors.divider,
    color: theme.colors.textSecondary,
  },
  counts: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  count: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.chat.panel,
  },
  countText: { ...ui.type.caption, color: theme.colors.textSecondary },
  node: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[2],
  },
  nodeId: { ...ui.type.caption, ...Typography.mono('semiBold'), color: theme.colors.text },
  nodeLocation: { fontSize: 10, lineHeight: 13, ...Typography.mono(), color: theme.colors.textSecondary },
}));
