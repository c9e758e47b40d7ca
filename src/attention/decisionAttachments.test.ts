import { expect, test } from 'vitest';
import { testCard } from './cards.fixture';
import { attachmentSizeLabel, decisionAttachmentsFor } from './decisionAttachments';

const fact = (kind: string, ...attachments: unknown[]) => ({ kind, label: '', value: { attachments } });

test('only the first fact that may carry files counts, and each path once', () => {
  const first = { canonicalPath: '/a/x.pdf', path: 'x.pdf', name: 'Order', size: 5 };
  const files = [null, first, { path: '/a/x.pdf' }, { path: '/b/plans/', size: -1 }, { path: ' ' }];
  const facts = [
    fact('permission', { path: '/no' }),
    fact('confirm', ...files),
    fact('question', { path: '/no' }),
  ];
  expect(decisionAttachmentsFor(testCard({ kind: 'confirm', facts }))).toEqual([
    { canonicalPath: '/a/x.pdf', name: 'Order', size: 5 },
    { canonicalPath: '/b/plans/', name: 'plans', size: null },
  ]);
});

test.each([
  [null, null],
  [0, '0B'],
  [1536, '1.5KB'],
])('the size %s reads %s', (size, label) => {
  expect(attachmentSizeLabel(size)).toBe(label);
});
