/** The content of a panel: its document, its values and its nodes. */
import { useEffect, useMemo, useState } from 'react';
import type { InlineUiActions } from '../inlineUiActions';
import { linkOpener } from '../linkOpener';
import { noteSent } from '../pieces/unsentWords';
import { Fallback } from './InlineUiFallback';
import { createPanelState, keepValues, restoreValues } from './panelState';
import { claimStreamedValues, rememberValues, valuesSetBefore } from './setValues';
import { renderChildren } from './UiNodeView';
import { collectBindings, namesSetIn } from './uiBindings';
import type { UiRenderContext } from './uiContext';
import { extendScope, type UiScope } from './uiExpression';
import { hasType, parseUiSpec, type UiNode, type UiSpec } from './uiSpec';

type InlineUiPanelProps = {
  source: string;
  actions: InlineUiActions;
  /** The panel's index among the equal ones of its text. */
  index: number;
  /** 0 until the panel is measured. */
  width: number;
};

export function InlineUiPanel({ source, ...rest }: InlineUiPanelProps) {
  // Memoised because the panel's values last as long as its document.
  const result = useMemo(() => parseUiSpec(source), [source]);
  if (!result.ok) return <Fallback source={source} error={result.error} />;
  return <PanelBody {...rest} source={source} spec={result.spec} />;
}

function PanelBody({ source, spec, actions, index, width }: InlineUiPanelProps & { spec: UiSpec }) {
  const { sessionId, messageId } = actions;
  const [current, setCurrent] = useState(() => {
    const seed = seedOf(spec);
    const set = valuesSetBefore(source, { sessionId, messageId, index });
    return { spec, panel: set ? createPanelState(restoreValues(seed, set), true) : createPanelState(seed) };
  });
  if (current.spec !== spec) {
    const values = keepValues(seedOf(spec), current.panel.scope());
    setCurrent({ spec, panel: createPanelState(values, current.panel.isUsed()) });
  }
  const { panel } = current;
  useEffect(() => {
    const place = { sessionId, messageId, index };
    claimStreamedValues(source, place);
    return panel.subscribe(() => rememberValues(source, place, panel.scope()));
  }, [panel, source, sessionId, messageId, index]);
  // Every node renders again when this changes.
  const ctx = useMemo<UiRenderContext>(() => {
    const hasEntries = hasType(spec.body, 'input');
    const place = [sessionId, index, source].join(' ');
    const { onSend } = actions;
    const send =
      onSend &&
      ((text: string) => {
        noteSent(place);
        onSend(text);
      });
    const onOpenUrl = linkOpener({
      open: actions.onOpenUrl,
      written: () => spec,
      isPrivate: () => hasEntries && panel.isUsed(),
    });
    return {
      panel,
      place,
      names: {},
      actions: { ...actions, onOpenUrl, onSend: send },
      hasEntries,
      width,
      item: '',
    };
  }, [panel, source, spec, sessionId, actions, index, width]);
  const nodes = useMemo<readonly UiNode[]>(
    () => (spec.title ? [{ type: 'title', value: spec.title }, ...spec.body] : spec.body),
    [spec],
  );
  if (width === 0) return null;
  return renderChildren(nodes, ctx);
}

function seedOf({ state, body }: UiSpec): UiScope {
  // A panel restores only names that its seed has, and templates show an unknown name as it is written.
  const unset = Object.fromEntries(namesSetIn(body).map((name) => [name, null]));
  return extendScope(unset, collectBindings(body, Object.fromEntries(Object.entries(state))));
}
