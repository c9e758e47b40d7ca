/**
 * What users have typed into the surfaces of a conversation. It is theirs: an address that a surface composes from its
 * data could pass it on, and what goes into a hidden field must not be read anywhere else.
 */
import { HIDDEN_VALUE } from '@/utils/hiddenValues';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { rememberEach } from '@/utils/remember';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { getByPointer, setByPointer } from './dataPointer';
import { type A2uiEvaluationContext, evaluateDynamicValue } from './functions';

type DataModel = Readonly<Record<string, unknown>>;

type Secret = {
  /** Finds the secret wherever an action has copied it. */
  text: string;
  /** Where the hidden field keeps it. What stands there stays hidden, even after a visible field has changed it. */
  pointer?: string;
};

/** What was typed into hidden fields, by field. */
type TypedSecrets = ReadonlyMap<string, Secret>;

const NO_SECRETS: TypedSecrets = new Map();

const surfaces = new WeakMap<A2uiSurfaceStore, Map<string, TypedSecrets>>();

/** Call this before the surface's data changes, since the surface renders at once. */
export function noteTyped(
  store: A2uiSurfaceStore,
  surfaceId: string,
  secret?: Secret & { field: string },
): void {
  const known = surfaces.get(store) ?? new Map<string, TypedSecrets>();
  const secrets = typedSecrets(store, surfaceId);
  surfaces.set(store, known.set(surfaceId, secret ? new Map([...secrets, [secret.field, secret]]) : secrets));
}

function typedSecrets(store: A2uiSurfaceStore, surfaceId: string): TypedSecrets {
  return surfaces.get(store)?.get(surfaceId) ?? NO_SECRETS;
}

/** Call this before `written` is evaluated into the data. It may contain parts of the secrets, or change their letters. */
export function noteMoved(
  store: A2uiSurfaceStore,
  surfaceId: string,
  written: unknown,
  context: A2uiEvaluationContext,
): void {
  if (typedSecrets(store, surfaceId).size === 0) return;
  const open = openContext(store, surfaceId, context);
  const moved = differingTexts(evaluateDynamicValue(written, context), evaluateDynamicValue(written, open));
  for (const text of moved) noteTyped(store, surfaceId, { field: `copy ${text}`, text });
}

/** The context in which a value is computed as if nobody had typed the secrets. */
export function openContext(
  store: A2uiSurfaceStore,
  surfaceId: string,
  context: A2uiEvaluationContext,
): A2uiEvaluationContext {
  return { ...context, dataModel: withoutSecrets(store, surfaceId, context.dataModel) };
}

function differingTexts(value: unknown, other: unknown): string[] {
  if (value === other) return [];
  if (typeof value === 'string' || typeof value === 'number') return [String(value)];
  if (typeof value !== 'object' || value === null) return [];
  const others = new Map(Object.entries(other ?? {}));
  return Object.entries(value).flatMap(([name, part]) => differingTexts(part, others.get(name)));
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

/** Copies of a shorter text are not found, since the same text also occurs by chance. Its own field stays hidden. */
const SECRET_MIN_CHARS = 3;

/** The same data as if nobody had typed the secrets, also where an action has copied them. */
export function withoutSecrets(store: A2uiSurfaceStore, surfaceId: string, dataModel: DataModel): DataModel {
  const secrets = typedSecrets(store, surfaceId);
  return secrets.size > 0 ? hideEach(secrets)(dataModel) : dataModel;
}

/** Returns the same object for the same data: a page in the surface receives its data again when the object changes. */
const hideEach = rememberEach((secrets: TypedSecrets) => {
  const typed = [...secrets.values()];
  const texts = new Set(typed.map(({ text }) => text).filter((text) => text.length >= SECRET_MIN_CHARS));
  const hide = (value: unknown): unknown => {
    if (typeof value === 'string' || typeof value === 'number') {
      return texts.has(String(value)) ? HIDDEN_VALUE : value;
    }
    if (Array.isArray(value)) return value.map(hide);
    return isJsonObject(value) ? hideAll(value) : value;
  };
  const hideAll = (record: DataModel) =>
    Object.fromEntries(Object.entries(record).map(([name, value]) => [name, hide(value)]));
  return rememberEach((dataModel: DataModel) =>
    asJsonObject(
      typed
        .flatMap(({ pointer }) => (pointer && getByPointer(dataModel, pointer) ? pointer : []))
        .reduce<unknown>((data, place) => setByPointer(data, place, HIDDEN_VALUE), hideAll(dataModel)),
    ),
  );
});
