/** What A2UI messages make of a surface. Records are values: a change gives a new one. */

import { isJsonObject } from '@/utils/json';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { A2uiComponent, A2uiMessage } from './a2uiMessages';
import { setByPointer } from './dataPointer';

/** How the latest call to the machine went that was made from a surface. */
export type RpcStatus = {
  latencyMs: number;
  /** The tool, or the plugin with its method. */
  fnName: string;
  at: number;
  /** Only after a failure. */
  error?: string;
};

export type A2uiSurface = {
  surfaceId: string;
  catalogId?: string;
  /** Events report the whole data to the agent. */
  sendDataModel: boolean;
  dataModel: Readonly<Record<string, unknown>>;
  components: ReadonlyMap<string, A2uiComponent>;
  metadata?: unknown;
  /** Counts the changes, from 1. */
  revision: number;
  lastRpcMeta?: RpcStatus;
};

export function surfaceIdOf(message: A2uiMessage): string {
  if ('createSurface' in message) return message.createSurface.surfaceId;
  if ('updateDataModel' in message) return message.updateDataModel.surfaceId;
  if ('updateComponents' in message) return message.updateComponents.surfaceId;
  return message.deleteSurface.surfaceId;
}

/** The surface after a message; undefined once it is deleted. An update makes the surface that it does not find. */
export function applyToSurface(
  surface: A2uiSurface | undefined,
  message: A2uiMessage,
): A2uiSurface | undefined {
  if ('deleteSurface' in message) return undefined;
  const held = surface ?? emptySurface(surfaceIdOf(message));
  const revision = held.revision + 1;
  if ('createSurface' in message) {
    const { components = [], dataModel = {}, sendDataModel = false, ...rest } = message.createSurface;
    return { ...rest, sendDataModel, dataModel, components: withComponents([], components), revision };
  }
  if ('updateDataModel' in message) {
    const { path = '/', value } = message.updateDataModel;
    return { ...held, dataModel: withData(held, path, value, true), revision };
  }
  const { components } = message.updateComponents;
  return { ...held, components: withComponents(held.components, components), revision };
}

function emptySurface(surfaceId: string): A2uiSurface {
  return { surfaceId, sendDataModel: false, dataModel: {}, components: new Map(), revision: 0 };
}

function withComponents(
  held: Iterable<readonly [string, A2uiComponent]>,
  components: readonly A2uiComponent[],
): ReadonlyMap<string, A2uiComponent> {
  return new Map([...held, ...components.map((component) => [component.id, component] as const)]);
}

/** No surface needs so much, and an action that writes the data into itself doubles it each time. */
const VALUE_MAX_MEMBERS = 100_000;
/** Deeper data could overflow the stack of whoever walks through it. */
const VALUE_MAX_DEPTH = 64;

function isReasonable(value: unknown): boolean {
  let left = VALUE_MAX_MEMBERS;
  const fits = (part: unknown, depth: number): boolean =>
    typeof part !== 'object' ||
    part === null ||
    (depth > 0 && Object.values(part).every((member) => --left >= 0 && fits(member, depth - 1)));
  return fits(value, VALUE_MAX_DEPTH);
}

/** The root stays an object: null empties it, and no other value can take its place. */
export function withData(
  { dataModel }: A2uiSurface,
  pointer: string,
  value: unknown,
  deleteOnNull: boolean,
): A2uiSurface['dataModel'] {
  if (!isReasonable(value)) return dataModel;
  const changed = setByPointer(dataModel, pointer, value, { deleteOnNull });
  if (isJsonObject(changed)) return changed;
  return changed == null ? {} : dataModel;
}

/**
 * The surface that its fences tell when they are told anew, with what the user changed meanwhile. Where the fences now
 * say something else than before, they are right.
 *
 * @param before what the fences had told
 * @param shown that, with the user's changes
 * @param after what the fences tell now
 */
export function retoldSurface(
  before: A2uiSurface | undefined,
  shown: A2uiSurface | undefined,
  after: A2uiSurface | undefined,
): A2uiSurface | undefined {
  if (!shown) return after;
  if (!after) return before ? undefined : shown;
  const dataModel = mergeChanges(before?.dataModel ?? {}, shown.dataModel, after.dataModel);
  return {
    ...after,
    dataModel: isJsonObject(dataModel) ? dataModel : after.dataModel,
    revision: shown.revision + 1,
    lastRpcMeta: shown.lastRpcMeta,
  };
}

function mergeChanges(before: unknown, mine: unknown, after: unknown): unknown {
  if (mine === before) return after;
  if (isJsonObject(before) && isJsonObject(mine) && isJsonObject(after)) {
    const names = new Set([...Object.keys(after), ...Object.keys(mine)]);
    return Object.fromEntries(
      Array.from(names, (name) => [
        name,
        mergeChanges(own(before, name), own(mine, name), own(after, name)),
      ]).filter(([, value]) => value !== undefined),
    );
  }
  return plainDataEqual(before, after) ? mine : after;
}

function own(record: Record<string, unknown>, name: string): unknown {
  return Object.hasOwn(record, name) ? record[name] : undefined;
}
