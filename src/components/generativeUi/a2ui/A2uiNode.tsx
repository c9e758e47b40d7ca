/** Renders a component of a surface, and with it all its children. */
import { type ComponentType, memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { A2uiMcpApp } from './A2uiMcpApp';
import type { A2uiComponent } from './a2uiMessages';
import { type A2uiRenderContext, type A2uiViewProps, useA2uiComponent } from './a2uiRenderContext';
import { basicDisplayComponents } from './BasicDisplay';
import { basicInputComponents } from './BasicInputs';
import { basicLayoutComponents } from './BasicLayout';
import { SURFACE_MAX_DEPTH } from './surfaceSize';
import { workbenchComponents } from './WorkbenchComponents';

const VIEWS: ReadonlyMap<string, ComponentType<A2uiViewProps>> = new Map<
  string,
  ComponentType<A2uiViewProps>
>([
  ...basicLayoutComponents,
  ...basicDisplayComponents,
  ...basicInputComponents,
  ...workbenchComponents,
  ['McpApp', A2uiMcpApp],
]);

type A2uiNodeProps = { componentId: string; rctx: A2uiRenderContext };

export const A2uiNode = memo(function A2uiNode({ componentId, rctx }: A2uiNodeProps) {
  const reading = useA2uiComponent(componentId, rctx);
  const { visitedIds, axis } = rctx;
  const NodeView = reading && VIEWS.get(reading.comp.component);
  if (!NodeView || visitedIds.includes(componentId) || visitedIds.length >= SURFACE_MAX_DEPTH) return null;
  const view = <NodeView {...reading} rctx={{ ...rctx, visitedIds: [...visitedIds, componentId] }} />;
  const place = placeOf(reading.comp, axis);
  return place ? <View style={place}>{view}</View> : view;
});

function placeOf(
  { component, weight }: A2uiComponent,
  axis: A2uiRenderContext['axis'],
): StyleProp<ViewStyle> {
  if (component === 'Divider') return null;
  const share = typeof weight === 'number' && weight > 0 ? weight : 0;
  if (axis === 'column') return share > 0 && [styles.shrinking, { flexGrow: share }];
  if (axis === 'strip') return styles.stripItem;
  const room = ROOM.get(component);
  if (share > 0)
    return [styles.shrinking, { flexGrow: share, flexBasis: 0, minWidth: room ?? SHARE_MIN_WIDTH }];
  return [styles.shrinking, !!room && !HUGGING.has(component) && { flexGrow: 1, flexBasis: room }];
}

/**
 * The smallest width of each component in a row. Narrower ones wrap onto the next line, and wider ones fill the rest of
 * their line.
 */
const ROOM: ReadonlyMap<string, number> = new Map([
  ['Column', 120],
  ['List', 120],
  ['Card', 120],
  ['Tabs', 200],
  ['Video', 140],
  ['AudioPlayer', 140],
  ['TextField', 140],
  ['ChoicePicker', 140],
  ['Slider', 140],
  ['DateTimeInput', 140],
  ['Stepper', 200],
  ['Metric', 110],
  ['Progress', 110],
  ['KeyValue', 160],
  ['Callout', 160],
  ['Chart', 200],
  ['DataTable', 200],
  ['McpApp', 200],
]);

/** These components are only as wide as their content, unless they have a weight. */
const HUGGING: ReadonlySet<string> = new Set(['Column', 'List']);

const SHARE_MIN_WIDTH = 56;

const styles = StyleSheet.create({
  shrinking: { flexShrink: 1, minWidth: 0 },
  // The text of a strip's item would otherwise never wrap.
  stripItem: { flexShrink: 0, maxWidth: 280 },
});
