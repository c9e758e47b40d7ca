/**
 * The context that every component of a surface receives, with the functions to read properties, write values and start
 * actions.
 */
import { type ComponentType, useLayoutEffect, useMemo, useSyncExternalStore } from 'react';
import { useLatest } from '@/loading/useLatest';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { rpcErrorKind } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { asNum, itemText } from '../inline/uiValues';
import type { InlineUiActions } from '../inlineUiActions';
import { type A2uiComponent, isDataBinding } from './a2uiMessages';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import type { A2uiDispatcher } from './actionDispatcher';
import { inferComponentCatalogId } from './catalogs';
import { createItemKeys } from './childKeys';
import { resolveDataPointer } from './dataPointer';
import { type A2uiEvaluationContext, evaluateChecks, evaluateDynamicValue } from './functions';
import { childTemplate, listAt, TEMPLATE_MAX_ITEMS } from './surfaceSize';
import { holdsPrivateData, noteMoved, noteTyped } from './typedData';

export type A2uiRenderContext = {
  surfaceId: string;
  store: A2uiSurfaceStore;
  dispatcher: A2uiDispatcher;
  actions: InlineUiActions;
  /** The available width of the surface. */
  width: number;
  /** The path of the item that a template is repeating. Empty outside a template. */
  scopePath: string;
  itemIndex?: number;
  /** Identifies the surface, and the items within which this component is repeated, wherever they have moved. */
  place: string;
  /** The ids of the components above this one. A component that contains itself is rendered only once. */
  visitedIds: readonly string[];
  /** The number of items that each template renders. */
  maxItems: number;
  /** How the component above arranges its children. A strip scrolls sideways. */
  axis: 'row' | 'column' | 'strip';
  /** The colour of text where it isn't the theme's, as on a filled button. */
  ink?: string;
  /** A press also calls this when the button opens a dialog. */
  onTrigger?: () => void;
  /** Closes the dialog around a button, which would cover the message that a press has sent. */
  onSent?: () => void;
  /**
   * Renders a component by its id. It is part of the context because it imports all views, which in turn render their
   * children with it.
   */
  Node: ComponentType<{ componentId: string; rctx: A2uiRenderContext }>;
};

/** A component with its current values. */
type A2uiReading = {
  comp: A2uiComponent;
  /** The computed properties. Those that can't be computed are missing. */
  values: Readonly<Record<string, unknown>>;
  /** The messages of the checks that fail. */
  problems: readonly string[];
  /** The keys of the items in the component's template, if it has one. */
  itemKeys: readonly string[];
};

export type A2uiViewProps = A2uiReading & { rctx: A2uiRenderContext };

/** Renders again only when the component's values have changed. Returns null for a component that can't be rendered. */
export function useA2uiComponent(componentId: string, rctx: A2uiRenderContext): A2uiReading | null {
  const { store, surfaceId, scopePath, itemIndex } = rctx;
  // The reader caches its last result, so it must live as long as its inputs.
  const { subscribe, read } = useMemo(
    () => followComponent({ store, surfaceId, componentId, scopePath, itemIndex }),
    [store, surfaceId, componentId, scopePath, itemIndex],
  );
  return useSyncExternalStore(subscribe, read, read);
}

export function useHoldsPrivateData({ store, surfaceId }: A2uiRenderContext): boolean {
  const subscribe = (listener: () => void) => store.subscribe(surfaceId, listener);
  const read = () => holdsPrivateData(store, surfaceId);
  return useSyncExternalStore(subscribe, read, read);
}

type Followed = Pick<A2uiRenderContext, 'store' | 'surfaceId' | 'scopePath' | 'itemIndex'> & {
  componentId: string;
};

function followComponent({ store, surfaceId, componentId, scopePath, itemIndex }: Followed) {
  let surface = store.getSurface(surfaceId);
  const keysOf = createItemKeys();
  const readNow = (): A2uiReading | null => {
    const comp = surface?.components.get(componentId);
    if (!surface || !comp || !isDrawable(comp, surface.catalogId)) return null;
    const { dataModel } = surface;
    const context = { dataModel, scopePath, itemIndex, allowActivation: false };
    const template = childTemplate(comp.children, scopePath);
    return {
      comp,
      values: readProperties(comp, context),
      problems: evaluateChecks(comp['@checks'], context).messages,
      itemKeys: template
        ? keysOf(
            listAt(dataModel, template.pointer).slice(0, TEMPLATE_MAX_ITEMS),
            listAt(store.getWritten(surfaceId)?.dataModel, template.pointer),
          )
        : [],
    };
  };
  let reading = readNow();
  return {
    subscribe: (listener: () => void) => store.subscribe(surfaceId, listener),
    read: () => {
      const latest = store.getSurface(surfaceId);
      if (latest === surface) return reading;
      surface = latest;
      const next = readNow();
      if (!isSameReading(reading, next)) reading = next;
      return reading;
    },
  };
}

function isDrawable({ component, '@catalogId': own }: A2uiComponent, surfaceCatalogId?: string): boolean {
  return inferComponentCatalogId(component, itemText(own), surfaceCatalogId) !== undefined;
}

function isSameReading(a: A2uiReading | null, b: A2uiReading | null): boolean {
  if (!a || !b) return a === b;
  return (
    a.comp === b.comp &&
    plainDataEqual(a.itemKeys, b.itemKeys) &&
    plainDataEqual(a.problems, b.problems) &&
    plainDataEqual(a.values, b.values)
  );
}

/** These properties aren't evaluated. */
const STRUCTURE: ReadonlySet<string> = new Set([
  'id',
  'component',
  '@catalogId',
  '@checks',
  'child',
  'children',
  'elseChild',
  'trigger',
  'content',
  'action',
  'weight',
  'columns',
  'data',
]);

function readProperties(comp: A2uiComponent, context: A2uiEvaluationContext): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(comp).flatMap(([name, written]) => {
      if (STRUCTURE.has(name)) return [];
      try {
        return [[name, evaluateDynamicValue(written, context)]];
      } catch {
        // The component then uses its default.
        return [];
      }
    }),
  );
}

/** Identifies a component, whichever view renders it. */
export function placeOf({ comp, rctx: { place } }: A2uiViewProps): string {
  return `${place} ${comp.id}`;
}

/** The text of the first property that has a value. */
export function readText({ values }: A2uiReading, ...names: string[]): string {
  return itemText(names.map((name) => values[name]).find((value) => value !== undefined && value !== null));
}

export function readNumber({ values }: A2uiReading, name: string, fallback: number): number {
  return asNum(values[name], fallback);
}

/** Writes the value that the user has chosen in a control. */
export function writeBoundValue(props: A2uiViewProps, value: unknown): void {
  leaveField();
  write(props, value);
}

type Written = {
  value: unknown;
  /** The control that has written it. */
  place: string;
  /** How often controls have corrected it since the user last changed anything. */
  corrections: number;
};

/** What a control has written last, by the surface and the path. */
const written = new WeakMap<A2uiSurfaceStore, Map<string, Written>>();

const AGENTS_VALUE = { place: null, corrections: 0 };

/** Ranges that depend on each other can be impossible to meet, and controls would go on correcting their values for ever. */
const CORRECTIONS_MAX = 10;

function keyOfValue({ comp, rctx: { surfaceId, scopePath } }: A2uiViewProps): string {
  return isDataBinding(comp.value)
    ? `${surfaceId} ${resolveDataPointer(comp.value['@path'], scopePath)}`
    : '';
}

/** Writes the value of a control that is bound to a path. Any other control can't be changed. */
function write(props: A2uiViewProps, value: unknown, corrections = 0): void {
  const { value: binding, options } = props.comp;
  const { store, surfaceId, scopePath, itemIndex } = props.rctx;
  if (!isDataBinding(binding)) return;
  const dataModel = store.getSurface(surfaceId)?.dataModel ?? {};
  // A choice may consist of what was typed into a hidden field.
  noteMoved(store, surfaceId, options, { dataModel, scopePath, itemIndex, allowActivation: true });
  const known = written.get(store) ?? new Map<string, Written>();
  if (corrections === 0) for (const other of known.values()) other.corrections = 0;
  written.set(store, known.set(keyOfValue(props), { value, place: placeOf(props), corrections }));
  store.setAtPointer(surfaceId, binding['@path'], value, scopePath);
}

/** The field that the user is typing into. It keeps their words until they leave it or press something. */
let inUse: { store: A2uiSurfaceStore; place: string; typed: string | number } | null = null;

/** Writes what the user has typed. A text in a hidden field goes nowhere without their consent. */
export function writeTyped(props: A2uiViewProps, typed: string | number): void {
  const { comp, values, rctx } = props;
  const { store, surfaceId, scopePath } = rctx;
  if (!isDataBinding(comp.value)) return;
  const place = placeOf(props);
  inUse = { store, place, typed };
  const pointer = resolveDataPointer(comp.value['@path'], scopePath);
  // A switch may show a password while it is typed, and hide it again.
  const isHidden = JSON.stringify([values.variant, comp.variant]).includes('obscured');
  noteTyped(store, surfaceId, isHidden ? { field: place, text: String(typed), pointer } : undefined);
  write(props, typed);
}

export function leaveField(): void {
  inUse = null;
}

/** The value of a field. What the user is typing stays, also when the agent has changed the data meanwhile. */
export function useFieldValue(props: A2uiViewProps): unknown {
  const { value } = props.values;
  const typed = inUse?.store === props.rctx.store && inUse.place === placeOf(props) ? inUse.typed : undefined;
  useLayoutEffect(() => {
    if (typed !== undefined && typed !== value) writeTyped(props, typed);
  });
  return typed ?? value;
}

/**
 * The number that a control shows. Where the agent's data has none, or one outside of the range, the control also writes it:
 * the agent gets what the user sees. What another control has written stays, since both would go on correcting each other.
 */
export function useShownNumber(
  props: A2uiViewProps,
  initial: number,
  min = Number.NEGATIVE_INFINITY,
  max = Number.POSITIVE_INFINITY,
): number {
  const { value } = props.values;
  const given = value == null ? initial : readNumber(props, 'value', initial);
  const shown = Math.max(min, Math.min(max, given));
  const latest = useLatest(props);
  useLayoutEffect(() => {
    const props = latest.current;
    const last = written.get(props.rctx.store)?.get(keyOfValue(props));
    const { place, corrections } = value != null && value === last?.value ? last : AGENTS_VALUE;
    const mayCorrect = place === null || place === placeOf(props);
    if (shown !== value && mayCorrect && corrections < CORRECTIONS_MAX) write(props, shown, corrections + 1);
  }, [shown, value, latest]);
  return shown;
}

/**
 * Call this only in response to a press. The surface itself shows the failure of a call to the machine. The log gets only
 * its kind, since its text may quote what was typed into a hidden field.
 */
export function dispatchAction({ comp, rctx }: A2uiViewProps): void {
  leaveField();
  if (!comp.action) return;
  const { scopePath, itemIndex } = rctx;
  rctx.dispatcher
    .dispatch(rctx.surfaceId, comp.id, comp.action, { scopePath, itemIndex, userActivated: true })
    .catch((error) =>
      frontendLog(`[a2ui] an action failed (${rpcErrorKind(error) ?? 'not a call'})`, 'warn'),
    );
}
