import { expect, it } from 'vitest';
import { summarizeToolMessages, type ToolStepEntry } from '@/sync/transcript/items/toolGroup';
import type { ToolStep } from '@/sync/transcript/items/toolStep';
import { formatToolGroupSummary, toolStepLabel, toolStepTrailModel } from './toolSteps';

it.each([
  [{ shell: 2, edits: 1, fileOps: 3, total: 9 }, 'Processed 3 files / 1 edit / 2 commands'],
  [{ total: 1 }, 'Executed 1 step'],
])('sums up %j', (counts, text) => {
  expect(formatToolGroupSummary({ ...summarizeToolMessages([]), ...counts })).toBe(text);
});

it.each<[ToolStep | null, string]>([
  [{ kind: 'read', detail: 'README.md' }, 'Read README.md'],
  [{ kind: 'read', detail: '' }, 'Read a file'],
  [{ kind: 'find', detail: '*.ts' }, 'Looked for files'],
  [{ kind: 'intent', detail: '整'.repeat(40) }, `${'整'.repeat(28)}…`],
  [{ kind: 'intent', detail: null }, 'Performed a step'],
  [null, 'Performed a step'],
])('labels %j', (step, label) => {
  expect(toolStepLabel(step)).toBe(label);
});

it.each([
  ['.....', false, ['1', '2', '3', '4*']],
  ['.r....', true, ['2', '3', '4', '5']],
  ['rr.', true, ['0', '1*', '2']],
  ['', false, []],
])('marks the current one of the steps "%s"', (states, running, shown) => {
  const steps = [...states].map(
    (state, index): ToolStepEntry => ({
      id: `${index}`,
      step: null,
      state: state === 'r' ? 'running' : 'completed',
    }),
  );
  const model = toolStepTrailModel(steps);
  expect(model).toMatchObject({ running, total: states.length });
  expect(model.shown.map(({ id, current }) => (current ? `${id}*` : id))).toEqual(shown);
});
