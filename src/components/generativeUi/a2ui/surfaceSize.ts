/**
 * Limits the size of a surface. Nested templates multiply, and so do components that name the same child more than
 * once.
 */
import { isJsonObject } from '@/utils/json';
import type { A2uiComponent } from './a2uiMessages';
import { getByPointer, resolveDataPointer } from './dataPointer';
import type { A2uiSurface } from './surfaceRule';

const SURFACE_MAX_NODES = 20_000;
export const SURFACE_MAX_DEPTH = 50;

export const TEMPLATE_MAX_ITEMS = 200;
/** The limits for the number of items in each template. The largest one that keeps the surface small enough is used. */
const ITEM_LIMITS = [TEMPLATE_MAX_ITEMS, 100, 50, 20, 10, 5, 2, 1];

/** The number of items that each template renders. Null for a surface that is too large with any limit. */
export function templateLimit(surface: A2uiSurface): number | null {
  return ITEM_LIMITS.find((maxItems) => isSmallEnough(surface, maxItems)) ?? null;
}

function isSmallEnough({ components, dataModel }: A2uiSurface, maxItems: number): boolean {
  let left = SURFACE_MAX_NODES;
  const drawAll = (id: string, scopePath: string, above: readonly string[]): boolean => {
    // Components that turn out not to be rendered cost almost as much.
    left--;
    const component = components.get(id);
    if (!component || above.includes(id) || above.length >= SURFACE_MAX_DEPTH) return left >= 0;
    const inside = [...above, id];
    const template = childTemplate(component.children, scopePath);
    return (
      left >= 0 &&
      childIds(component).every((child) => drawAll(child, scopePath, inside)) &&
      (!template ||
        listAt(dataModel, template.pointer)
          .slice(0, maxItems)
          .every((_, index) => drawAll(template.componentId, `${template.pointer}/${index}`, inside)))
    );
  };
  return drawAll('root', '', []);
}

function childIds({ child, elseChild, trigger, content, children, tabs }: A2uiComponent): string[] {
  const tabContents = Array.isArray(tabs) ? tabs.map((tab) => isJsonObject(tab) && tab.child) : [];
  return [
    child,
    elseChild,
    trigger,
    content,
    ...(Array.isArray(children) ? children : []),
    ...tabContents,
  ].filter((id) => typeof id === 'string');
}

/** `path` is as the agent has written it, and `pointer` the place in the data that it means here. */
export type ChildTemplate = { componentId: string; path: string; pointer: string };

/** A child component that is rendered for each item of a list in the data. */
export function childTemplate(children: unknown, scopePath: string): ChildTemplate | null {
  if (!isJsonObject(children)) return null;
  const { componentId, path } = children;
  if (typeof componentId !== 'string' || typeof path !== 'string') return null;
  return { componentId, path, pointer: resolveDataPointer(path, scopePath) };
}

const NO_ITEMS: readonly unknown[] = [];

export function listAt(dataModel: unknown, pointer: string): readonly unknown[] {
  const list = getByPointer(dataModel, pointer);
  return Array.isArray(list) ? list : NO_ITEMS;
}
