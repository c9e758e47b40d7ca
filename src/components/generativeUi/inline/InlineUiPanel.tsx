/** What a panel holds: its document, its values and its nodes. */
import { useMemo, useState } from 'react';
import type { InlineUiActions } from '@/components/markdown/markdownModel';
import { Fallback } from './InlineUiFallback';
import { createPanelState, keepValues } from './panelState';
import { renderChildren } from './UiNodeView';
import { collectBindings } from './uiBindings';
import type { UiRenderContext } from './uiContext';
import type { UiScope } from './uiExpression';
import { parseUiSpec, type UiNode, type UiSpec } from './uiSpec';

type InlineUiPanelProps = {
  source: string;
  actions: InlineUiActions;
  /** 0 until it is measured. */
  width: number;
};

export function InlineUiPanel({ source, ...rest }: InlineUiPanelProps) {
  // The panel's values last as long as its document.
  const result = useMemo(() => parseUiSpec(source), [source]);
  if (!result.ok) return <Fallback source={source} error={result.error} />;
  return <PanelBody {...rest} spec={result.spec} />;
}

function PanelBody({ spec, actions, width }: Omit<InlineUiPanelProps, 'source'> & { spec: UiSpec }) {
  const [held, setHeld] = useState(() => ({ spec, panel: createPanelState(seedOf(spec)) }));
  if (held.spec !== spec) {
    setHeld({ spec, panel: createPanelState(keepValues(seedOf(spec), held.panel.scope())) });
  }
  const { panel } = held;
  // Every node renders again when this changes.
  const ctx = useMemo<UiRenderContext>(
    () => ({ panel, names: {}, actions, width, copies: 1 }),
    [panel, actions, width],
  );
  const nodes = useMemo<readonly UiNode[]>(
    () => (spec.title ? [{ type: 'title', value: spec.title }, ...spec.body] : spec.body),
    [spec],
  );
  return width > 0 && renderChildren(nodes, ctx);
}

function seedOf({ state, body }: UiSpec): UiScope {
  return collectBindings(body, Object.fromEntries(Object.entries(state)));
}
