/** Colours, curves and arrowheads for the graph of a flow. */
import type { IconName } from '@/components/ui/icons/Icon';
import {
  type FlowLayout,
  NODE_HEIGHT,
  NODE_WIDTH,
  type OrchestrationEdge,
  type PlacedNode,
} from '@/sync/tasks/orchestrationFlow';
import { formatColor, parseColor, withAlpha } from '@/theme/colorMath';
import type { ThemeColors } from '@/theme/themeTypes';

export type FlowPath = {
  key: string;
  kind: 'plain' | 'conditional' | 'retry';
  curve: string;
  /** The corners of the triangle at the end of the curve. */
  arrowhead: string;
};

type Point = { x: number; y: number };

const RETRY_BOW = 20;
const ARROW_LENGTH = 8;
const ARROW_WIDTH = 6;

const STATUS_ICONS = new Map<string, IconName>([
  ['pending', 'ellipse-outline'],
  ['running', 'play-circle'],
  ['completed', 'checkmark-circle'],
  ['failed', 'close-circle'],
  ['skipped', 'remove-circle-outline'],
]);

export function flowStatusIcon(status: string): IconName | null {
  return STATUS_ICONS.get(status) ?? null;
}

export function flowStatusColor(status: string, { status: colors, divider }: ThemeColors): string {
  switch (status) {
    case 'running':
      return colors.connecting;
    case 'completed':
      return colors.connected;
    case 'failed':
      return colors.error;
    case 'skipped':
      return divider;
    default:
      return colors.default;
  }
}

/** Edges from or to an unknown step are left out. */
export function flowPaths({ nodes }: FlowLayout, edges: readonly OrchestrationEdge[]): FlowPath[] {
  const byId = new Map(nodes.map((placed) => [placed.node.id, placed]));
  const right = Math.max(0, ...nodes.map(({ x }) => x + NODE_WIDTH));
  return edges.flatMap(({ from, to, edgeType }, index) => {
    const source = byId.get(from);
    const target = byId.get(to);
    if (!source || !target) return [];
    const key = `${index}:${from}:${to}`;
    if (edgeType === 'retry') return { key, kind: 'retry', ...retryCurve(source, target, right) };
    return {
      key,
      kind: edgeType === 'conditional' ? 'conditional' : 'plain',
      ...forwardCurve(source, target),
    };
  });
}

function forwardCurve(source: PlacedNode, target: PlacedNode) {
  const start = { x: source.x + NODE_WIDTH / 2, y: source.y + NODE_HEIGHT };
  const end = { x: target.x + NODE_WIDTH / 2, y: target.y };
  const half = (end.y - start.y) / 2;
  return curveOf(start, { x: start.x, y: start.y + half }, { x: end.x, y: end.y - half }, end);
}

/** A retry leads back around all steps in between. */
function retryCurve(source: PlacedNode, target: PlacedNode, right: number) {
  const start = { x: source.x + NODE_WIDTH, y: source.y + NODE_HEIGHT / 2 };
  const end = { x: target.x + NODE_WIDTH, y: target.y + NODE_HEIGHT / 2 };
  const bow = right + RETRY_BOW;
  return curveOf(start, { x: bow, y: start.y }, { x: bow, y: end.y }, end);
}

function curveOf(start: Point, control1: Point, control2: Point, end: Point) {
  const curve = `M ${at(start)} C ${at(control1)} ${at(control2)} ${at(end)}`;
  return { curve, arrowhead: arrowheadAt(end, control2) };
}

function arrowheadAt(tip: Point, from: Point): string {
  const length = Math.hypot(tip.x - from.x, tip.y - from.y) || 1;
  const along = { x: (tip.x - from.x) / length, y: (tip.y - from.y) / length };
  const base = { x: tip.x - along.x * ARROW_LENGTH, y: tip.y - along.y * ARROW_LENGTH };
  const aside = { x: -along.y * (ARROW_WIDTH / 2), y: along.x * (ARROW_WIDTH / 2) };
  return [tip, { x: base.x + aside.x, y: base.y + aside.y }, { x: base.x - aside.x, y: base.y - aside.y }]
    .map(at)
    .join(' ');
}

function at({ x, y }: Point): string {
  return `${round(x)},${round(y)}`;
}

function round(value: number): number {
  return Math.round(value * 100) / 100;
}

/** Returns the colour with this alpha value. A colour that can't be parsed is returned unchanged. */
export function faded(color: string, alpha: number): string {
  const channels = parseColor(color);
  return channels ? formatColor(withAlpha(channels, alpha)) : color;
}
