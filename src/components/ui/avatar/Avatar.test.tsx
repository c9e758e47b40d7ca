// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { MODEL_AVATAR_IMAGES } from '@/sync/models/modelAvatarImages';
import { Avatar, type AvatarProps } from './Avatar';
import { getVendorFromAvatarId, getVendorIconSource } from './vendorAvatar';

const settings = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return { avatarStyle: '', showFlavorIcons: true };
});
vi.mock('@/sync/store/settingsHooks', () => ({
  useSetting: (key: keyof typeof settings) => settings[key],
}));

beforeEach(() => {
  Object.assign(settings, { avatarStyle: 'brutalist', showFlavorIcons: true });
});

const NORVO = getVendorIconSource('norvo').uri;
const URL = 'https://norvo.example/me.png';

/** Returns the addresses of an avatar's pictures, and the view box of a generated one. */
function pictures(props: AvatarProps): (string | null)[] {
  const element = document.createElement('div');
  const root = createRoot(element);
  act(() => root.render(<Avatar {...props} />));
  const found = [...element.querySelectorAll('img, svg')].map((picture) =>
    picture.getAttribute(picture.tagName.toLowerCase() === 'img' ? 'src' : 'viewBox'),
  );
  act(() => root.unmount());
  return found;
}

test.each<[string, AvatarProps, (string | null)[]]>([
  ['a vendor too, and it takes no badge', { id: 'vendor:acme', imageUrl: URL, flavor: 'claude' }, [NORVO]],
  ['an address with a badge', { id: 'a1', imageUrl: URL, flavor: 'claude' }, [URL, NORVO]],
  ['no flavour, no badge', { id: 'a1', imageUrl: URL, flavor: '' }, [URL]],
  ['else a generated one', { id: 'a1', imageUrl: '' }, ['0 0 24 24']],
])('%s', (_case, props, expected) => {
  expect(pictures(props)).toEqual(expected);
});

test("a model's logo takes precedence over `imageUrl`, and nothing is shown while it loads", async () => {
  const model = { id: 'kimi', imageUrl: URL };
  expect(pictures(model)).toEqual([]);
  await vi.dynamicImportSettled();
  expect(pictures(model)).toEqual([MODEL_AVATAR_IMAGES.kimi]);
});

test("a ThumbHash is the picture's placeholder, unless it is invalid", () => {
  const withHash = (thumbhash: string) => pictures({ id: 'a1', imageUrl: URL, thumbhash });
  const transparent = 'YJqGPQw7sFlslqhFafSE+Q6oJ1h2iHB2Rw==';
  expect(withHash(transparent)).toEqual([transparent, URL]);
  expect(withHash('no hash!')).toEqual([URL]);
});

test('the settings choose the style and switch the badges', () => {
  settings.showFlavorIcons = false;
  settings.avatarStyle = 'pixelated';
  expect(pictures({ id: 'a1', flavor: 'claude' })).toEqual(['0 0 8 8']);
  settings.avatarStyle = 'anything';
  expect(pictures({ id: 'a1' })).toEqual(['0 0 1 1']);
});

test('a vendor is recognised in upper and lower case', () => {
  expect(['vendor:NORVO', 'vendor:acme', 'norvo', null].map(getVendorFromAvatarId)).toEqual([
    'norvo',
    null,
    null,
    null,
  ]);
});
