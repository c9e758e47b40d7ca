/** Applies A2UI messages to a surface. Records are immutable: a change returns a new one. */

import { isJsonObject } from '@/utils/json';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { A2uiComponent, A2uiMessage } from './a2uiMessages';
import { setByPointer } from './dataPointer';

/** The result of the latest call from a surface to the machine. */
export type RpcStatus = {
  latencyMs: number;
  /** The name of the tool, or of the plugin with its method. */
  fnName: string;
  at: number;
  /** Set only after a failure. */
  error?: string;
};

export type A2uiSurface = {
  surfaceId: string;
  catalogId?: string;
  /** Whether events send the whole data to the agent. */
  sendDataModel: boolean;
  dataModel: Readonly<Record<string, unknown>>;
  components: ReadonlyMap<string, A2uiComponent>;
  metadata?: unknown;
  /** The number of changes, from 1. */
  revision: number;
  lastRpcMeta?: RpcStatus;
};

export function surfaceIdOf(message: A2uiMessage): string {
  if ('createSurface' in message) return message.createSurface.surfaceId;
  if ('updateDataModel' in message) return message.updateDataModel.surfaceId;
  if ('updateComponents' in message) return message.updateComponents.surfaceId;
  return message.deleteSurface.surfaceId;
}

/** Returns the surface after a message, or undefined once it is deleted. An update creates a missing surface. */
export function applyToSurface(
  surface: A2uiSurface | undefined,
  message: A2uiMessage,
): A2uiSurface | undefined {
  if ('deleteSurface' in message) return undefined;
  const current = surface ?? emptySurface(surfaceIdOf(message));
  const revision = current.revision + 1;
  if ('createSurface' in message) {
    const { components = [], dataModel = {}, sendDataModel = false, ...rest } = message.createSurface;
    return { ...rest, sendDataModel, dataModel, components: withComponents([], components), revision };
  }
  if ('updateDataModel' in message) {
    const { path = '/', value } = message.updateDataModel;
    return { ...current, dataModel: withData(current, path, value, true), revision };
  }
  const { components } = message.updateComponents;
  return { ...current, components: withComponents(current.components, components), revision };
}

function emptySurface(surfaceId: string): A2uiSurface {
  return { surfaceId, sendDataModel: false, dataModel: {}, components: new Map(), revision: 0 };
}

function withComponents(
  current: Iterable<readonly [string, A2uiComponent]>,
  components: readonly A2uiComponent[],
): ReadonlyMap<string, A2uiComponent> {
  return new Map([...current, ...components.map((component) => [component.id, component] as const)]);
}

/** No surface needs more, and an action that copies the data into itself doubles it each time. */
const VALUE_MAX_MEMBERS = 100_000;
/** Deeper data could cause a stack overflow in recursive functions. */
const VALUE_MAX_DEPTH = 64;

function isReasonable(value: unknown): boolean {
  let left = VALUE_MAX_MEMBERS;
  const fits = (part: unknown, depth: number): boolean =>
    typeof part !== 'object' ||
    part === null ||
    (depth > 0 && Object.values(part).every((member) => --left >= 0 && fits(member, depth - 1)));
  return fits(value, VALUE_MAX_DEPTH);
}

/** The root must be an object: null empties it, and any other value is ignored. */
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
 * Applies the user's changes to a surface whose fences have changed. Where the fences now contain another value than
 * before, the new value wins.
 *
 * @param before the surface from the previous fences
 * @param shown the same surface with the user's changes
 * @param after the surface from the current fences
 */
export function rebasedSurface(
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
