// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import type { McpAppPanel } from './McpAppPanel';
import { McpUiResourceBlock } from './McpUiResourceBlock';

const { machineCallMcpTool, pages } = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return { machineCallMcpTool: vi.fn(), pages: [] as Parameters<typeof McpAppPanel>[0][] };
});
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

async function draw(resource: unknown, sessionId?: string): Promise<string> {
  const place = document.createElement('div');
  const source = typeof resource === 'string' ? resource : JSON.stringify(resource);
  const root = createRoot(place);
  await act(async () => {
    root.render(<McpUiResourceBlock source={source} actions={{ sessionId, onOpenUrl: () => {} }} />);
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

test("a page's tools run on the machine of its conversation", async () => {
  storage.getState().applySessions([sessionRow({ id: 'known' })]);
  const page = { mimeType: 'text/html', text: 'x', allowedTools: ['look'] };
  await draw(page, 'known');
  await pages.at(-1)?.onCallTool?.('look', { at: 'it' });
  expect(machineCallMcpTool).toHaveBeenCalledExactlyOnceWith('m', 'look', { at: 'it' }, 'known');
  expect(pages.at(-1)?.submitSource).toEqual({ kind: 'widget', widgetId: 'mcp-app', sessionId: 'known' });

  await draw(page, 'unknown');
  await expect(pages.at(-1)?.onCallTool?.('look', {})).rejects.toThrow(
    'No active machine connection for MCP tool',
  );
});
