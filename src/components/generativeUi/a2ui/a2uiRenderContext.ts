/** What every component of a surface is given, and how it reads its properties, writes values and starts actions. */
import { type ComponentType, useMemo, useSyncExternalStore } from 'react';
import type { InlineUiActions } from '@/components/markdown/markdownModel';
import { errorText } from '@/utils/errorText';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { frontendLog } from '@/utils/tauri';
import { asNum, itemText } from '../inline/uiValues';
import { type A2uiComponent, isDataBinding } from './a2uiMessages';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import type { A2uiDispatcher } from './actionDispatcher';
import { inferComponentCatalogId } from './catalogs';
import { type A2uiEvaluationContext, evaluateChecks, evaluateDynamicValue } from './functions';
import { childTemplate, listAt } from './surfaceSize';

export type A2uiRenderContext = {
  surfaceId: string;
  store: A2uiSurfaceStore;
  dispatcher: A2uiDispatcher;
  actions: InlineUiActions;
  /** The usable width of the surface. */
  width: number;
  /** The place in the data of the item that a template repeats; empty at the top. */
  scopePath: string;
  itemIndex?: number;
  /** The components above this one. One that contains itself is drawn once. */
  visitedIds: readonly string[];
  /** How many items each template draws. */
  maxItems: number;
  /** How the component above arranges its children. A strip scrolls sideways. */
  axis: 'row' | 'column' | 'strip';
  /** The colour of text, where it is not the theme's: on a filled button. */
  ink?: string;
  /** Is pressed in place of the button's own action: the button opens a dialog. */
  onTrigger?: () => void;
  /** Draws a component by its id. It comes this way because it knows all the views, which in turn draw their children. */
  Node: ComponentType<{ componentId: string; rctx: A2uiRenderContext }>;
};

/** A component as it reads now. */
export type A2uiReading = {
  comp: A2uiComponent;
  /** The computed properties. One that can't be computed is missing. */
  values: Readonly<Record<string, unknown>>;
  /** The messages of the checks that are not met. */
  problems: readonly string[];
  /** How many items its template has, if it has one. */
  itemCount: number;
};

export type A2uiViewProps = A2uiReading & { rctx: A2uiRenderContext };

/** Renders again only when something that the component shows has changed. Null for one that can't be drawn. */
export function useA2uiComponent(componentId: string, rctx: A2uiRenderContext): A2uiReading | null {
  const { store, surfaceId, scopePath, itemIndex } = rctx;
  // The reader keeps what it has read, and must last as long as what it reads.
  const { subscribe, read } = useMemo(
    () => followComponent({ store, surfaceId, componentId, scopePath, itemIndex }),
    [store, surfaceId, componentId, scopePath, itemIndex],
  );
  return useSyncExternalStore(subscribe, read, read);
}

type Followed = Pick<A2uiRenderContext, 'store' | 'surfaceId' | 'scopePath' | 'itemIndex'> & {
  componentId: string;
};

function followComponent({ store, surfaceId, componentId, scopePath, itemIndex }: Followed) {
  let surface = store.getSurface(surfaceId);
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
      itemCount: template ? listAt(dataModel, template.pointer).length : 0,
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
    a.itemCount === b.itemCount &&
    plainDataEqual(a.problems, b.problems) &&
    plainDataEqual(a.values, b.values)
  );
}

/** These are taken as they are written. */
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
        // The component then uses what it shows by default.
        return [];
      }
    }),
  );
}

/** The text of the first property that has a value. */
export function readText({ values }: A2uiReading, ...names: string[]): string {
  return itemText(names.map((name) => values[name]).find((value) => value !== undefined && value !== null));
}

export function readNumber({ values }: A2uiReading, name: string, fallback: number): number {
  return asNum(values[name], fallback);
}

/** A control whose value is bound to a place in the data writes there; any other shows its value and stays as it is. */
export function writeBoundValue({ comp: { value: binding }, rctx }: A2uiViewProps, value: unknown): void {
  if (isDataBinding(binding)) {
    rctx.store.setAtPointer(rctx.surfaceId, binding['@path'], value, rctx.scopePath);
  }
}

/** As the direct result of a press. The surface itself shows when a call to the machine fails. */
export function dispatchAction({ comp, rctx }: A2uiViewProps): void {
  if (!comp.action) return;
  const { scopePath, itemIndex } = rctx;
  rctx.dispatcher
    .dispatch(rctx.surfaceId, comp.id, comp.action, { scopePath, itemIndex, userActivated: true })
    .catch((error) => frontendLog(`[a2ui] an action failed: ${errorText(error)}`, 'warn'));
}
