import { memo, type ReactNode, use } from 'react';
import { ShownByData } from '../pieces/PanelPicture';
import { Copies, useDrawnEntries } from '../pieces/useDrawnEntries';
import type { A2uiRenderContext } from './a2uiRenderContext';
import { type ChildTemplate, childTemplate } from './surfaceSize';

/** Renders the components that a list names, or one for each of the `itemCount` items of a template. */
export function renderChildList(children: unknown, rctx: A2uiRenderContext, itemCount = 0): ReactNode {
  const { Node, scopePath, maxItems } = rctx;
  if (Array.isArray(children)) {
    return children.map(
      (id, index) => typeof id === 'string' && <Node key={index} componentId={id} rctx={rctx} />,
    );
  }
  const template = childTemplate(children, scopePath);
  if (!template) return null;
  return <RepeatedChildren {...template} count={Math.min(itemCount, maxItems)} rctx={rctx} />;
}

const ITEMS_AT_ONCE = 5;

function RepeatedChildren({ count, ...child }: ChildTemplate & { count: number; rctx: A2uiRenderContext }) {
  const items = Array.from({ length: count }, (_, index) => index);
  const drawn = useDrawnEntries(items, ITEMS_AT_ONCE);
  return (
    <Copies value={use(Copies) * count}>
      {drawn.map((index) => (
        <RepeatedChild key={index} {...child} index={index} />
      ))}
    </Copies>
  );
}

type RepeatedChildProps = ChildTemplate & { index: number; rctx: A2uiRenderContext };

const RepeatedChild = memo(function RepeatedChild({ componentId, pointer, index, rctx }: RepeatedChildProps) {
  const { Node } = rctx;
  return (
    <ShownByData value={true}>
      <Node
        componentId={componentId}
        rctx={{ ...rctx, scopePath: `${pointer}/${index}`, itemIndex: index }}
      />
    </ShownByData>
  );
});
