/**
 * What users have typed into the surfaces of a conversation. It is theirs: an address that a surface composes from its
 * data could pass it on, and what goes into a hidden field must not be read anywhere else.
 */
import { HIDDEN_VALUE } from '@/utils/hiddenValues';
import { asJsonObject } from '@/utils/json';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { rememberEach } from '@/utils/remember';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { getByPointer, setByPointer } from './dataPointer';
import { type A2uiEvaluationContext, evaluateDynamicValue } from './functions';

type DataModel = Readonly<Record<string, unknown>>;

/** The pointers to what was typed into hidden fields, and to what an action has made of it. */
type SecretPlaces = ReadonlySet<string>;

const NO_SECRETS: SecretPlaces = new Set();

const surfaces = new WeakMap<A2uiSurfaceStore, Map<string, SecretPlaces>>();

/** Call this before the surface's data changes, since the surface renders at once. */
export function noteTyped(store: A2uiSurfaceStore, surfaceId: string, secretPlace?: string): void {
  const known = surfaces.get(store) ?? new Map<string, SecretPlaces>();
  const places = known.get(surfaceId) ?? NO_SECRETS;
  const isNew = secretPlace !== undefined && !places.has(secretPlace);
  surfaces.set(store, known.set(surfaceId, isNew ? new Set([...places, secretPlace]) : places));
}

/** Notes each part of the data that would be another one if nobody had typed the secrets. */
export function noteMoved(
  store: A2uiSurfaceStore,
  surfaceId: string,
  value: unknown,
  openValue: unknown,
  place = '',
): void {
  if (plainDataEqual(value, openValue)) return;
  if (typeof value !== 'object' || value === null) noteTyped(store, surfaceId, place);
  else {
    for (const [name, part] of Object.entries(value)) {
      noteMoved(store, surfaceId, part, getByPointer(openValue, name), `${place}/${name}`);
    }
  }
}

/** Whether what an agent has written has another value than if nobody had typed the secrets. */
export function readsSecret(
  store: A2uiSurfaceStore,
  surfaceId: string,
  written: unknown,
  context: A2uiEvaluationContext,
): boolean {
  const open = openContext(store, surfaceId, context);
  return (
    open.dataModel !== context.dataModel &&
    !plainDataEqual(evaluateDynamicValue(written, context), evaluateDynamicValue(written, open))
  );
}

/** The context in which a value is computed as if nobody had typed the secrets. */
export function openContext(
  store: A2uiSurfaceStore,
  surfaceId: string,
  context: A2uiEvaluationContext,
): A2uiEvaluationContext {
  return { ...context, dataModel: withoutSecrets(store, surfaceId, context.dataModel) };
}

/** Whether the surface's data may contain what the user has typed, or what the user's machine has answered. */
export function holdsPrivateData(store: A2uiSurfaceStore, surfaceId: string): boolean {
  if (surfaces.get(store)?.has(surfaceId) || holdsAnswers(store, surfaceId)) return true;
  // The page of an app has fields of its own.
  const components = store.getSurface(surfaceId)?.components.values() ?? [];
  return [...components].some(({ component }) => component === 'McpApp');
}

export function holdsAnswers(store: A2uiSurfaceStore, surfaceId: string): boolean {
  return store.getSurface(surfaceId)?.lastRpcMeta !== undefined;
}

/** The same data as if nobody had typed the secrets. */
export function withoutSecrets(store: A2uiSurfaceStore, surfaceId: string, dataModel: DataModel): DataModel {
  const places = surfaces.get(store)?.get(surfaceId) ?? NO_SECRETS;
  return places.size > 0 ? hideEach(places)(dataModel) : dataModel;
}

/** Returns the same object for the same data: a page in the surface receives its data again when the object changes. */
const hideEach = rememberEach((places: SecretPlaces) =>
  rememberEach((dataModel: DataModel) =>
    asJsonObject(
      [...places]
        .filter((place) => getByPointer(dataModel, place))
        .reduce<unknown>((data, place) => setByPointer(data, place, HIDDEN_VALUE), dataModel),
    ),
  ),
);
