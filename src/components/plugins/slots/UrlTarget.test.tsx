// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import type { PageWebViewProps } from '@/platform/PageWebView';
import { UrlTarget } from './UrlTarget';

const { shown, openExternalUrl } = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const shown: PageWebViewProps[] = [];
  return { shown, openExternalUrl: vi.fn(async () => {}) };
});
// Phones show websites within the app.
vi.mock('@/platform/PageWebView', () => ({
  SHOWS_WEBSITES: true,
  PageWebView: (props: PageWebViewProps) => {
    shown.push(props);
    return 'website';
  },
}));
vi.mock('@/utils/openExternalUrl', () => ({ openExternalUrl }));

async function draw(url: string) {
  const place = document.createElement('div');
  document.body.append(place);
  await act(async () => createRoot(place).render(<UrlTarget url={url} title="Weather" />));
  const press = (selector: string) => act(async () => place.querySelector<HTMLElement>(selector)?.click());
  return { place, press };
}

test('a website loads once the user agrees, and another site waits to be opened outside the app', async () => {
  const { place, press } = await draw('https://weather.example/garden');
  expect(shown).toEqual([]);
  await press('[data-testid="url-confirm"]');
  const visit = async (url: string) => act(async () => shown.at(-1)?.allowLoad?.(url));
  expect(await visit('https://weather.example/rain')).toBe(true);
  expect(await visit('http://weather.example/')).toBe(false);
  expect(place.querySelector('[data-testid="url-external"]')).toBeNull();
  expect(await visit('https://www.weather.example/')).toBe(false);
  expect(place.textContent).toContain('www.weather.example');
  expect(openExternalUrl).not.toHaveBeenCalled();
  await press('[data-testid="url-external"] [role="button"], [data-testid="url-external"] button');
  expect(openExternalUrl).toHaveBeenCalledExactlyOnceWith('https://www.weather.example/');
  expect(place.querySelector('[data-testid="url-external"]')).toBeNull();
});

test('a URL that could reach more than a public site is not offered', async () => {
  const { place } = await draw('https://me:secret@weather.example/');
  expect(place.textContent).toBe('URL not allowed');
});
