/** The context that every node of a panel receives, with the functions to read its fields. */
import { useMemo, useState, useSyncExternalStore } from 'react';
import type { InlineUiActions } from '../inlineUiActions';
import { namesReadBy, type PanelState } from './panelState';
import { initialValue } from './uiBindings';
import { extendScope, resolve, resolveText, type UiScope } from './uiExpression';
import { numberOf, type UiNode } from './uiSpec';
import { asNum } from './uiValues';

export type UiRenderContext = {
  panel: PanelState;
  /** Identifies the panel, whichever view renders it. */
  place: string;
  /** The names in this part of the tree, such as a repetition's item. They override the panel's. */
  names: UiScope;
  actions: InlineUiActions;
  /** Whether users can type into the panel. */
  hasEntries: boolean;
  /** The panel's inner width. */
  width: number;
  /** The index of each repeated item that this part of the tree is in. */
  item: string;
};

export type UiNodeProps = { node: UiNode; ctx: UiRenderContext };

/** Identifies a node, whichever view renders it. */
export function placeOf({ node, ctx: { place, item } }: UiNodeProps): string {
  return `${place} ${numberOf(node)}${item}`;
}

/** Renders again only when a value that the node reads has changed. */
export function useUiScope({ node, ctx: { panel, names } }: UiNodeProps): UiScope {
  // The reader caches its last result, so it must live as long as the node.
  const read = useMemo(() => panel.follow(namesReadBy(node), names), [panel, node, names]);
  const scope = useSyncExternalStore(panel.subscribe, read, read);
  return useMemo(() => extendScope(scope, names), [scope, names]);
}

export type UiFields = ReturnType<typeof fieldsOf>;

export function useUiFields(props: UiNodeProps): UiFields {
  return fieldsOf(props.node, useUiScope(props));
}

function fieldsOf(node: UiNode, scope: UiScope) {
  const value = (field: string) => resolve(node[field], scope);
  return {
    scope,
    value,
    number: (field: string, fallback: number) => asNum(value(field), fallback),
    /** The text of the first field that isn't empty. */
    text: (...fields: string[]) => fields.map((field) => resolveText(node[field], scope)).find(Boolean) ?? '',
  };
}

/** The value of a control without a key. The panel keeps it for when the control is mounted again. */
export function useOwnValue({ node, ctx: { panel, item } }: UiNodeProps, initial: unknown) {
  const control = numberOf(node) + item;
  const [value, setValue] = useState(() => panel.own(control) ?? initial);
  const write = (next: unknown) => {
    setValue(next);
    panel.keepOwn(control, next);
  };
  return [value, write] as const;
}

/** The value under a control's key, or its own. */
export function useBoundValue(props: UiNodeProps, { scope }: UiFields) {
  const { node, ctx } = props;
  const { bind } = node;
  const own = useOwnValue(props, initialValue(node));
  if (typeof bind !== 'string') return own;
  const write = (value: unknown) => ctx.panel.set(Object.fromEntries([[bind, value]]));
  return [Object.hasOwn(scope, bind) ? scope[bind] : undefined, write] as const;
}
