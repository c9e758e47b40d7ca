import { expect, test } from 'vitest';
import { buildLayout, parseOrchestrationFlow } from './orchestrationFlow';

const flowOf = (nodes: string, ...ways: string[]) =>
  parseOrchestrationFlow({
    nodes: [...nodes].map((id) => ({ id })),
    edges: ways.map(([from, to, kind]) => ({ from, to, edgeType: kind === '!' ? 'retry' : 'plain' })),
  }) ?? expect.fail('unreadable flow');

test.each([
  ['each step below the one before', flowOf('ABC', 'AB', 'BC', 'CA!'), ['A', 'B', 'C']],
  ['a cycle last', flowOf('ABC', 'AB', 'BA'), ['C', 'AB']],
  ['what follows no known step last', flowOf('AB', 'XA'), ['B', 'A']],
  ['nothing', flowOf(''), []],
])('places %s', (_, flow, layers) => {
  const rows = new Map<number, string>();
  for (const { node, y } of buildLayout(flow).nodes) rows.set(y, (rows.get(y) ?? '') + node.id);
  expect([...rows.values()]).toEqual(layers);
  expect([...rows.keys()]).toEqual(layers.map((_row, index) => 16 + 94 * index));
});
