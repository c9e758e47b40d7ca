// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { writeClipboardText } from './writeClipboardText';

test.each([true, false])(
  'a page without `navigator.clipboard` only reports a text that was copied: %s',
  async (isAllowed) => {
    const setData = vi.fn();
    vi.stubGlobal('navigator', {});
    document.execCommand = () => {
      if (isAllowed) document.dispatchEvent(Object.assign(new Event('copy'), { clipboardData: { setData } }));
      return true;
    };
    expect(await writeClipboardText('T-1')).toBe(isAllowed);
    expect(setData.mock.calls).toEqual(isAllowed ? [['text/plain', 'T-1']] : []);
    expect(document.body.textContent).toBe('');
  },
);
