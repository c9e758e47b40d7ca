/** Places the tasks that an agent dispatches together: each below those that it waits for. */
import { formatThreadLocationLabel } from '@/sync/personas/workspaces/locationLabels';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { isJsonObject } from '@/utils/json';
import { textIn } from '../toolRule';
import { messagesInDepth, spokenText } from './planReading';
import { compactValue } from './searchText';

export type GraphTask = {
  id: string;
  dependsOn: readonly string[];
  /** Where the task runs, if the agent says so. */
  location: string | null;
};

type PlacedTask = GraphTask & { x: number; y: number };

export type GraphArrow = { from: PlacedTask; to: PlacedTask };

const MARGIN = 12;
const LAYER_GAP = 36;
const NODE_GAP = 16;

export function readGraphTasks(tasks: readonly unknown[]): GraphTask[] {
  return tasks.flatMap((task) => {
    if (!isJsonObject(task)) return [];
    const { id, depends_on, workdir, cwd, machine } = task;
    const others = Array.isArray(depends_on) ? depends_on : [];
    return {
      id: compactValue(id) ?? '',
      dependsOn: [...new Set(others.flatMap((other) => compactValue(other) ?? []))],
      location: formatThreadLocationLabel({
        workdir: textIn(workdir) ?? textIn(cwd),
        machine: textIn(machine),
      }),
    };
  });
}

/** A task that depends on itself or on a missing task is in no layer. */
export function computeLayers<Task extends Pick<GraphTask, 'id' | 'dependsOn'>>(
  tasks: readonly Task[],
): Task[][] {
  const layers: Task[][] = [];
  const placed = new Set<string>();
  const waiting = new Set(tasks);
  while (waiting.size > 0) {
    const layer = [...waiting].filter(({ dependsOn }) => dependsOn.every((id) => placed.has(id)));
    if (layer.length === 0) break;
    for (const task of layer) {
      placed.add(task.id);
      waiting.delete(task);
    }
    layers.push(layer);
  }
  return layers;
}

export function buildLayout(
  layers: readonly (readonly GraphTask[])[],
  node: { width: number; height: number },
) {
  const tasks = layers.flatMap((layer, row) =>
    layer.map((task, column) => ({
      ...task,
      x: MARGIN + column * (node.width + NODE_GAP),
      y: MARGIN + row * (node.height + LAYER_GAP),
    })),
  );
  const byId = new Map(tasks.map((task) => [task.id, task]));
  const arrows: GraphArrow[] = tasks.flatMap((to) =>
    to.dependsOn.flatMap((id) => {
      const from = byId.get(id);
      return from ? { from, to } : [];
    }),
  );
  return {
    tasks,
    arrows,
    width: Math.max(0, ...tasks.map(({ x }) => x)) + node.width + MARGIN,
    height: Math.max(0, ...tasks.map(({ y }) => y)) + node.height + MARGIN,
  };
}

const TIMELINE_TEXTS = 6;

/** The last texts of the messages under a call. */
export function collectTimeline(messages: readonly DisplayMessage[]): string[] {
  return [...messagesInDepth(messages)]
    .flatMap((message) => spokenText(message) ?? [])
    .slice(-TIMELINE_TEXTS);
}
