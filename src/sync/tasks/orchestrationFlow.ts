/** The steps that the agents of a profile take one after another, and their places in a drawing. */
import { z } from 'zod';
import { listOf, optionalNumber, optionalText } from '@/utils/lenient';

const NodeSchema = z.object({
  id: z.string(),
  label: z.string().catch(''),
  /** "pending", "running", "completed", "failed" or "skipped". */
  status: z.string().catch('pending'),
  /** The conversation that runs the step. */
  sessionId: optionalText,
  /** Of a step that is repeated: which time this is, and the last one allowed. */
  iteration: optionalNumber,
  maxIterations: optionalNumber,
});

const EdgeSchema = z.object({
  from: z.string(),
  to: z.string(),
  /** "retry" sends work back to an earlier step, "conditional" is taken only at times; others are plain. */
  edgeType: z.string().catch(''),
});

const FlowSchema = z.object({
  title: z.string().catch(''),
  nodes: listOf(NodeSchema),
  edges: listOf(EdgeSchema),
});

export type OrchestrationNode = z.output<typeof NodeSchema>;
export type OrchestrationEdge = z.output<typeof EdgeSchema>;
export type OrchestrationFlow = z.output<typeof FlowSchema>;

export type PlacedNode = { node: OrchestrationNode; x: number; y: number };
export type FlowLayout = { nodes: readonly PlacedNode[]; width: number; height: number };

export const NODE_WIDTH = 160;
export const NODE_HEIGHT = 50;
const MARGIN = 16;
const LAYER_STEP = NODE_HEIGHT + 44;
const NODE_STEP = NODE_WIDTH + 20;

export function parseOrchestrationFlow(value: unknown): OrchestrationFlow | null {
  return FlowSchema.safeParse(value).data ?? null;
}

/** Something may still happen by itself. */
export function isFlowActive(flow: OrchestrationFlow | null): boolean {
  return flow?.nodes.some(({ status }) => status === 'running' || status === 'pending') ?? false;
}

export function countNodes({ nodes }: OrchestrationFlow, status: string): number {
  return nodes.filter((node) => node.status === status).length;
}

/** Each step stands below all that lead to it. What is caught in a cycle, or follows no known step, comes last. */
function computeLayers(
  nodes: readonly OrchestrationNode[],
  edges: readonly OrchestrationEdge[],
): OrchestrationNode[][] {
  const before = new Map<string, string[]>();
  for (const { from, to, edgeType } of edges) {
    if (edgeType !== 'retry') before.set(to, [...(before.get(to) ?? []), from]);
  }
  const layers: OrchestrationNode[][] = [];
  const placed = new Set<string>();
  let waiting = [...nodes];
  while (waiting.length > 0) {
    const ready = waiting.filter(({ id }) => before.get(id)?.every((from) => placed.has(from)) ?? true);
    const layer = ready.length > 0 ? ready : waiting;
    layers.push(layer);
    for (const { id } of layer) placed.add(id);
    waiting = waiting.filter((node) => !layer.includes(node));
  }
  return layers;
}

export function buildLayout({ nodes, edges }: OrchestrationFlow): FlowLayout {
  const layers = computeLayers(nodes, edges);
  const longest = Math.max(0, ...layers.map(({ length }) => length));
  return {
    nodes: layers.flatMap((layer, row) =>
      layer.map((node, column) => ({
        node,
        x: MARGIN + column * NODE_STEP,
        y: MARGIN + row * LAYER_STEP,
      })),
    ),
    width: MARGIN + (longest - 1) * NODE_STEP + NODE_WIDTH + MARGIN,
    height: MARGIN + (layers.length - 1) * LAYER_STEP + NODE_HEIGHT + MARGIN,
  };
}
