// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { previewGroup } from '@/components/fileCards/previewGroups';
import { MarkdownView } from './MarkdownView';

const opened = vi.hoisted(() => ({ preview: vi.fn(), link: vi.fn() }));
vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('expo-router', () => ({}));
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/components/fileCards/previewPush', () => ({ usePreviewPush: () => opened.preview }));
vi.mock('./openMarkdownLink', () => ({
  configuredInteractionRoute: () => null,
  openMarkdownLink: opened.link,
}));
vi.mock('./TableBlock', () => ({
  RenderTableBlock: () => {
    throw new Error('broken');
  },
}));
vi.mock('@/components/generativeUi/HtmlWidgetBlock', () => ({
  HtmlWidgetBlock: ({ index, source }: { index: number; source: string }) => `widget ${index} ${source};`,
}));

let root: ReturnType<typeof createRoot>;
const draw = (element: ReactNode) => act(async () => root.render(element));
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const press = (element: HTMLElement | undefined) =>
  act(async () => (element ?? expect.fail('not there')).click());

beforeEach(() => {
  vi.clearAllMocks();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
});

test('only web addresses become targets of links, in a window of their own', async () => {
  const links = ['https://a.b', 'javascript:alert(1)', 'data:text/html,a', '/settings', 'mailto:a@b.c'];
  await draw(<MarkdownView markdown={links.map((url, index) => `[link ${index}](${url})`).join(', ')} />);
  expect(all('a').map((link) => [link.textContent, link.getAttribute('href')])).toEqual([
    ['link 0', 'https://a.b'],
  ]);
  expect(all('a')[0]).toMatchObject({ target: '_blank', rel: 'noopener noreferrer' });
  const pressable = all('[role=link]').filter(({ tagName }) => tagName !== 'A');
  expect(pressable.map(({ textContent }) => textContent)).toEqual(['link 4']);
  await press(pressable[0]);
  expect(opened.link).toHaveBeenCalledExactlyOnceWith('mailto:a@b.c', undefined);
});

test('a document handles the presses on its links', async () => {
  const onDocumentLink = vi.fn();
  await draw(<MarkdownView markdown="[a](b.md) and [c](https://d)" onDocumentLink={onDocumentLink} />);
  expect(all('a')).toEqual([]);
  for (const link of all('[role=link]')) await press(link);
  expect(onDocumentLink.mock.calls.flat()).toEqual(['b.md', 'https://d']);
});

test("an attachment's preview pages through those of its text, and a path is opened with the others of its text", async () => {
  const onLocalFilePress = vi.fn();
  const files = '[a.pdf](norvo-file://1)\n\n`/b`\n\n`/b:7`\n\n/c\n\n[d.pdf](https://e/d.pdf)';
  await draw(<MarkdownView markdown={files} onLocalFilePress={onLocalFilePress} />);
  await press(all('[data-testid=attachment-file-card] [role=button]').at(-1));
  const href = new URL(opened.preview.mock.lastCall?.[0], 'https://app');
  const address = Object.fromEntries(href.searchParams);
  const group = previewGroup(address.group);
  expect(group).toMatchObject([{ name: 'a.pdf', fileId: '1' }, { name: 'd.pdf' }]);
  expect(address).toMatchObject({ name: 'd.pdf', sourceKey: expect.any(String) });
  expect(group?.[1]).toMatchObject({ sourceKey: address.sourceKey });

  await press(all('[data-testid=local-file-card]')[1]);
  expect(onLocalFilePress).toHaveBeenLastCalledWith('/b', ['/b', '/c']);
  await draw(<MarkdownView markdown="`/b`" onLocalFilePress={onLocalFilePress} />);
  await press(all('[data-testid=local-file-card]')[0]);
  expect(onLocalFilePress).toHaveBeenLastCalledWith('/b', undefined);
});

test('a block that throws leaves the others alone, and widgets are numbered among themselves', async () => {
  const widget = (source: string) => `\`\`\`html-widget\n${source}\n\`\`\`\n`;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Its bundle loads when it first renders.
  await draw(<MarkdownView markdown={widget('x')} />);
  await vi.waitFor(() => expect(document.body.textContent).toBe('widget 0 x;'));
  await draw(<MarkdownView markdown={`${widget('x')}before\n\n| a |\n|---|\n\n${widget('y')}after`} />);
  expect(document.body.textContent).toBe('widget 0 x;beforewidget 1 y;after');
});
