// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { askMachineCall } from '@/components/ui/request/askMachineCall';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import type { InlineUiActions } from './inlineUiActions';
import type { McpAppPanel } from './McpAppPanel';
import { McpUiResourceBlock } from './McpUiResourceBlock';

const { machineCallMcpTool, pages } = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return { machineCallMcpTool: vi.fn(), pages: [] as Parameters<typeof McpAppPanel>[0][] };
});
vi.mock('@/components/ui/request/askMachineCall', () => ({ askMachineCall: vi.fn() }));
vi.mock('@/sync/ops/plugins', () => ({ machineCallMcpTool }));
vi.mock('./a2ui/A2uiSurfaceBlock', () => ({
  A2uiSurfaceBlock: ({ source }: { source: string }) => `surface ${source}`,
}));
vi.mock('./McpAppPanel', () => ({
  McpAppPanel: (page: Parameters<typeof McpAppPanel>[0]) => {
    pages.push(page);
    return `page ${page.source}`;
  },
}));

async function draw(resource: unknown, shownIn?: Partial<InlineUiActions>): Promise<string> {
  const place = document.createElement('div');
  const source = typeof resource === 'string' ? resource : JSON.stringify(resource);
  const root = createRoot(place);
  await act(async () => {
    root.render(<McpUiResourceBlock source={source} actions={{ ...shownIn, onOpenUrl: () => {} }} />);
  });
  return place.textContent ?? '';
}

test.each([
  [{ mimeType: 'TEXT/HTML; charset=utf-8', text: 'x' }, 'page x'],
  [{ mimeType: 'text/html+application/a2ui+json', text: 'x' }, 'surface x'],
  [{ mimeType: 'image/png', text: 'x' }, ''],
  [{ mimeType: 'text/html' }, ''],
  ['{"mimeType":"text/html","te', ''],
])('%o is drawn as "%s"', async (resource, drawn) => {
  expect(await draw(resource)).toBe(drawn);
});

test("a page's tools run on the machine of its conversation, once the user agrees", async () => {
  storage.getState().applySessions([sessionRow({ id: 'known' })]);
  const page = { mimeType: 'text/html', text: 'x', allowedTools: ['look'] };
  const look = () => pages.at(-1)?.onCallTool?.('look', { at: 'it' });
  await draw(page, { author: 'tool', sessionId: 'known' });
  vi.mocked(askMachineCall).mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await expect(look()).rejects.toThrow('Not approved');
  expect(machineCallMcpTool).not.toHaveBeenCalled();
  await look();
  expect(machineCallMcpTool).toHaveBeenCalledExactlyOnceWith('m', 'look', { at: 'it' }, 'known');
  expect(pages.at(-1)?.submitSource).toEqual({ kind: 'widget', widgetId: 'mcp-app', sessionId: 'known' });

  await draw(page, { author: 'tool', sessionId: 'unknown' });
  await expect(look()).rejects.toThrow('No active machine connection for MCP tool');
});

test.each([{ sessionId: 'known' }, { author: 'agent' as const }])(
  'a page in a text that anybody may have written has no tools: %o',
  async (shownIn) => {
    vi.mocked(askMachineCall).mockClear();
    await draw({ mimeType: 'text/html', text: 'x', allowedTools: ['look'] }, shownIn);
    await expect(pages.at(-1)?.onCallTool?.('look', {})).rejects.toThrow('Only what your agent shows');
    expect(askMachineCall).not.toHaveBeenCalled();
  },
);
