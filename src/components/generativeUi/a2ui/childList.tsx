import { memo, type ReactNode, use } from 'react';
import { ShownByData } from '../pieces/PanelPicture';
import { Copies, useDrawnEntries } from '../pieces/useDrawnEntries';
import type { A2uiRenderContext } from './a2uiRenderContext';
import { uniqueNames } from './childKeys';
import { type ChildTemplate, childTemplate } from './surfaceSize';

/** Renders the components that a list names, or one for each of the items of a template, which have the `itemKeys`. */
export function renderChildList(
  children: unknown,
  rctx: A2uiRenderContext,
  itemKeys: readonly string[] = [],
): ReactNode {
  const { Node, scopePath, maxItems } = rctx;
  if (Array.isArray(children)) {
    const keys = uniqueNames(children);
    return children.map(
      (id, index) => typeof id === 'string' && <Node key={keys[index]} componentId={id} rctx={rctx} />,
    );
  }
  const template = childTemplate(children, scopePath);
  if (!template) return null;
  return <RepeatedChildren {...template} itemKeys={itemKeys.slice(0, maxItems)} rctx={rctx} />;
}

const ITEMS_AT_ONCE = 5;

type RepeatedChildrenProps = ChildTemplate & { itemKeys: readonly string[]; rctx: A2uiRenderContext };

function RepeatedChildren({ itemKeys, ...child }: RepeatedChildrenProps) {
  const drawn = useDrawnEntries(itemKeys, ITEMS_AT_ONCE);
  return (
    <Copies value={use(Copies) * itemKeys.length}>
      {drawn.map((key, index) => (
        <RepeatedChild key={key} {...child} itemKey={key} index={index} />
      ))}
    </Copies>
  );
}

type RepeatedChildProps = ChildTemplate & { itemKey: string; index: number; rctx: A2uiRenderContext };

const RepeatedChild = memo(function RepeatedChild({
  componentId,
  path,
  pointer,
  itemKey,
  index,
  rctx,
}: RepeatedChildProps) {
  const { Node } = rctx;
  const item = {
    scopePath: `${pointer}/${index}`,
    itemIndex: index,
    place: [rctx.place, path, itemKey].join(' '),
  };
  return (
    <ShownByData value={true}>
      <Node componentId={componentId} rctx={{ ...rctx, ...item }} />
    </ShownByData>
  );
});
