/** What every node of a panel is given, and how it reads its fields. */
import { useMemo, useState, useSyncExternalStore } from 'react';
import type { InlineUiActions } from '@/components/markdown/markdownModel';
import { namesReadBy, type PanelState } from './panelState';
import { initialValue } from './uiBindings';
import { extendScope, resolve, resolveText, type UiScope } from './uiExpression';
import type { UiNode } from './uiSpec';
import { asNum } from './uiValues';

export type UiRenderContext = {
  panel: PanelState;
  /** What the agent wrote. */
  source: string;
  /** Names of this part of the tree, such as the item of a repetition. They hide the panel's. */
  names: UiScope;
  actions: InlineUiActions;
  /** The panel's inner width. */
  width: number;
  /** How many times this part of the tree is drawn. */
  copies: number;
};

export type UiNodeProps = { node: UiNode; ctx: UiRenderContext };

/** Renders again only when a value that the node reads has changed. */
export function useUiScope({ node, ctx: { panel, names } }: UiNodeProps): UiScope {
  // Each reader keeps what it has seen, and must last as long as the node.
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
    /** The first of the fields that says something. */
    text: (...fields: string[]) => fields.map((field) => resolveText(node[field], scope)).find(Boolean) ?? '',
  };
}

/** The value under a control's key. A control without a key keeps its own. */
export function useBoundValue({ node, ctx }: UiNodeProps, { scope }: UiFields) {
  const { bind } = node;
  const [own, setOwn] = useState(() => initialValue(node));
  if (typeof bind !== 'string') return [own, setOwn] as const;
  const write = (value: unknown) => ctx.panel.set(Object.fromEntries([[bind, value]]));
  return [Object.hasOwn(scope, bind) ? scope[bind] : undefined, write] as const;
}
