// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { toolCall } from '@/sync/transcript/items/displayMessages.fixture';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { loadToolGroupDetails } from '@/sync/transcriptLoader/toolGroupDetails';
import { ToolCallBlock } from './ToolCallBlock';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('@/sync/transcriptLoader/toolGroupDetails');
vi.mock('@/components/decisions/InteractionMessageCard', () => ({}));
vi.mock('../displayMode', () => ({ useIsCompactDisplay: () => false }));
vi.mock('@/components/tools/ToolView', () => ({
  ToolView: ({ tool }: { tool: ToolCall }) => String(tool.result),
}));

test('an interface that a page of the transcript contains only in part is loaded in full', async () => {
  const call = (result: string) =>
    toolCall('r#tool:c', { name: 'mcp__clock__open', callId: 'c', result }, { realID: 'r' });
  const head = '```mcp-ui-resource\n{"uri":"ui://clock",';
  const whole = `${head}"text":"12:00"}\n\`\`\``;
  vi.mocked(loadToolGroupDetails).mockResolvedValue([call(whole)]);
  const root = createRoot(document.body);
  const drawn = async (result: string) => {
    await act(async () =>
      root.render(<ToolCallBlock message={call(result)} metadata={null} sessionId="s" />),
    );
    return document.body.textContent;
  };
  expect(await drawn(whole)).toBe(whole);
  expect(loadToolGroupDetails).not.toHaveBeenCalled();
  expect(await drawn(`${head}…`)).toBe(whole);
  await act(async () => root.unmount());
});
