/** Renders the nodes of a panel. This file has the views of the nodes that arrange others. */
import { type ComponentType, memo, type ReactNode, use } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { ShownByData } from '../pieces/PanelPicture';
import { pieceStyles } from '../pieces/pieceStyles';
import { TabStrip } from '../pieces/TabStrip';
import { Copies, useDrawnEntries } from '../pieces/useDrawnEntries';
import { toneColor } from '../toneColors';
import { UiButton } from './UiButton';
import { UiChecklist, UiInput, UiSelect, UiSlider, UiStepper, UiToggle } from './UiControls';
import {
  UiBadge,
  UiCallout,
  UiChartNode,
  UiImage,
  UiKeyValue,
  UiList,
  UiMetric,
  UiProgress,
  UiTable,
  UiText,
  UiTitle,
} from './UiDisplays';
import { type UiNodeProps, type UiRenderContext, useOwnValue, useUiFields, useUiScope } from './uiContext';
import { extendScope, resolveText, safeEvaluate } from './uiExpression';
import type { UiNode, UiNodeType } from './uiSpec';
import { asNum } from './uiValues';

export const UiNodeView = memo(function UiNodeView({ node, ctx }: UiNodeProps) {
  const NodeView = VIEWS[node.type];
  return <NodeView node={node} ctx={ctx} />;
});

/** The style of a node among its siblings. */
type Placement = (node: UiNode) => StyleProp<ViewStyle>;

export function renderChildren(
  nodes: readonly UiNode[] | undefined,
  ctx: UiRenderContext,
  placement?: Placement,
): ReactNode {
  return nodes?.map((node, index) => {
    const place = placement?.(node);
    return typeof node.each === 'string' ? (
      <RepeatedNode key={index} node={node} ctx={ctx} place={place} />
    ) : (
      <PlacedNode key={index} node={node} ctx={ctx} place={place} />
    );
  });
}

type PlacedNodeProps = UiNodeProps & { place: StyleProp<ViewStyle> };

const PlacedNode = memo(function PlacedNode(props: PlacedNodeProps) {
  return typeof props.node.if === 'string' ? <ConditionalNode {...props} /> : <Place {...props} />;
});

function ConditionalNode(props: PlacedNodeProps) {
  const scope = useUiScope(props);
  if (!safeEvaluate(String(props.node.if), scope, false)) return null;
  return (
    <ShownByData value={true}>
      <Place {...props} />
    </ShownByData>
  );
}

function Place({ node, ctx, place }: PlacedNodeProps) {
  const view = <UiNodeView node={node} ctx={ctx} />;
  return place ? <View style={place}>{view}</View> : view;
}

const MAX_ITEMS = 200;
const ITEMS_AT_ONCE = 5;

function RepeatedNode(props: PlacedNodeProps) {
  const { node } = props;
  const items = safeEvaluate(String(node.each), useUiScope(props), []);
  const shown = Array.isArray(items) ? items.slice(0, MAX_ITEMS) : [];
  const drawn = useDrawnEntries(shown, ITEMS_AT_ONCE);
  const name = typeof node.as === 'string' ? node.as : 'item';
  return (
    <Copies value={use(Copies) * shown.length}>
      {drawn.map((item, index) => (
        <RepeatedItem key={index} {...props} name={name} item={item} index={index} />
      ))}
    </Copies>
  );
}

type RepeatedItemProps = PlacedNodeProps & { name: string; item: unknown; index: number };

const RepeatedItem = memo(function RepeatedItem({ name, item, index, ctx, ...rest }: RepeatedItemProps) {
  const names = extendScope(
    ctx.names,
    Object.fromEntries([
      [name, item],
      ['index', index],
    ]),
  );
  return (
    <ShownByData value={true}>
      <PlacedNode {...rest} ctx={{ ...ctx, names, item: `${ctx.item}/${index}` }} />
    </ShownByData>
  );
});

const JUSTIFY = new Map<unknown, ViewStyle>([
  ['between', { justifyContent: 'space-between' }],
  ['end', { justifyContent: 'flex-end' }],
  ['center', { justifyContent: 'center' }],
]);
const ALIGN = new Map<unknown, ViewStyle>([
  ['center', { alignItems: 'center' }],
  ['start', { alignItems: 'flex-start' }],
]);

function UiRow({ node, ctx }: UiNodeProps) {
  return (
    <View
      style={[
        styles.row,
        JUSTIFY.get(node.justify),
        ALIGN.get(node.align),
        node.wrap === false && styles.oneLine,
      ]}
    >
      {renderChildren(node.children, ctx, placeInRow)}
    </View>
  );
}

/** These nodes have no width of their own, and fill the rest of their line. */
const GROWING: ReadonlySet<UiNodeType> = new Set<UiNodeType>([
  'column',
  'grid',
  'card',
  'tabs',
  'callout',
  'metric',
  'table',
  'chart',
  'progress',
  'list',
  'image',
  'keyvalue',
  'slider',
  'stepper',
  'toggle',
  'checklist',
  'input',
]);

function placeInRow({ type, flex }: UiNode): StyleProp<ViewStyle> {
  if (type === 'spacer') return flex ? styles.growing : null;
  if (type === 'divider') return styles.upright;
  if (type === 'metric') return flex === false ? styles.natural : styles.growingMetric;
  return GROWING.has(type) ? styles.growingWide : styles.natural;
}

function UiColumn({ node, ctx }: UiNodeProps) {
  return <View style={styles.column}>{renderChildren(node.children, ctx)}</View>;
}

const GRID_MAX_COLUMNS = 6;

function UiGrid(props: UiNodeProps) {
  const { node, ctx } = props;
  const field = useUiFields(props);
  const columns = Math.min(GRID_MAX_COLUMNS, Math.max(1, field.number('columns', 2)));
  const minWidth = field.number('minWidth', 150);
  const fitting = Math.floor((ctx.width + ui.space[3]) / Math.max(1, minWidth + ui.space[3]));
  const inLine = Math.max(1, Math.min(Math.floor(columns), fitting));
  const cell = [styles.cell, { width: `${100 / inLine}%` as const }];
  return <View style={styles.grid}>{renderChildren(node.children, ctx, () => cell)}</View>;
}

function UiCard(props: UiNodeProps) {
  const { node, ctx } = props;
  const field = useUiFields(props);
  const [title, subtitle] = [field.text('title'), field.text('subtitle')];
  return (
    <View style={[pieceStyles.inset, typeof node.tone === 'string' && styles.edge(node.tone)]}>
      {!!title && <Text style={pieceStyles.title}>{title}</Text>}
      {!!subtitle && <Text style={pieceStyles.caption}>{subtitle}</Text>}
      {renderChildren(node.children, ctx)}
    </View>
  );
}

function UiButtons({ node, ctx }: UiNodeProps) {
  return <View style={styles.buttons}>{renderChildren(node.children, ctx)}</View>;
}

/** With a key, the tabs write the label of the selected one under it, and tabs without content work as a switch. */
export function UiTabs(props: UiNodeProps) {
  const { node, ctx } = props;
  const { bind, tabs = [] } = node;
  const { scope } = useUiFields(props);
  const [own, setOwn] = useOwnValue(props, 0);
  const isBound = typeof bind === 'string';
  const chosen = isBound ? tabs.findIndex(({ label }) => label === scope[bind]) : asNum(own);
  const selected = Math.max(0, chosen);
  const select = (index: number) => {
    if (isBound) ctx.panel.set(Object.fromEntries([[bind, tabs[index]?.label]]));
    else setOwn(index);
  };
  const content = tabs[selected]?.children ?? [];
  return (
    <View style={styles.column}>
      <TabStrip
        labels={tabs.map(({ label }) => resolveText(label, scope))}
        selected={selected}
        onSelect={select}
      />
      {content.length > 0 && (
        <View key={selected} style={styles.column}>
          {renderChildren(content, ctx)}
        </View>
      )}
    </View>
  );
}

function UiDivider() {
  return <View style={styles.divider} />;
}

function UiSpacer(props: UiNodeProps) {
  const height = Math.max(0, useUiFields(props).number('size', 12));
  return <View style={[{ height }, !!props.node.flex && styles.growing]} />;
}

const VIEWS: Record<UiNodeType, ComponentType<UiNodeProps>> = {
  row: UiRow,
  column: UiColumn,
  grid: UiGrid,
  card: UiCard,
  tabs: UiTabs,
  divider: UiDivider,
  spacer: UiSpacer,
  title: UiTitle,
  text: UiText,
  badge: UiBadge,
  callout: UiCallout,
  metric: UiMetric,
  table: UiTable,
  chart: UiChartNode,
  progress: UiProgress,
  list: UiList,
  image: UiImage,
  keyvalue: UiKeyValue,
  slider: UiSlider,
  stepper: UiStepper,
  select: UiSelect,
  toggle: UiToggle,
  checklist: UiChecklist,
  input: UiInput,
  button: UiButton,
  buttons: UiButtons,
};

const CELL_INSET = 4;
/** Narrower controls wrap onto the next line. */
const GROWING_MIN_WIDTH = 180;

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3], minWidth: 0 },
  oneLine: { flexWrap: 'nowrap' },
  column: { gap: ui.space[3], minWidth: 0 },
  natural: { flexShrink: 1, minWidth: 0 },
  growing: { flexGrow: 1 },
  growingMetric: { flexGrow: 1, flexShrink: 1, flexBasis: 110, minWidth: 110 },
  growingWide: { flexGrow: 1, flexShrink: 1, flexBasis: GROWING_MIN_WIDTH, minWidth: 0 },
  // Aligns the outermost cells with the panel's other content.
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -CELL_INSET },
  cell: { padding: CELL_INSET, minWidth: 0 },
  edge: (tone: string) => ({
    borderLeftWidth: 3,
    borderLeftColor: toneColor(tone, theme.colors.overlay.glassBorder),
  }),
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  divider: { height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.overlay.glassBorder },
  /** A vertical divider between siblings in a row. */
  upright: {
    alignSelf: 'stretch',
    width: StyleSheet.hairlineWidth,
    backgroundColor: theme.colors.overlay.glassBorder,
  },
}));
