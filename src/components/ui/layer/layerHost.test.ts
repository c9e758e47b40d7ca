// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { layerHost } from './layerHost';

test('the second click of a double click on a closing dialog does not reach the page below', () => {
  // The animations need a real browser.
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const [below, dialog] = [document.createElement('button'), document.createElement('div')];
  document.body.append(below);
  layerHost().append(dialog);
  const onPress = vi.fn();
  below.addEventListener('click', onPress);
  const click = (target: Element, detail: number) =>
    target.dispatchEvent(new MouseEvent('click', { detail, bubbles: true, cancelable: true }));

  click(dialog, 1);
  layerHost().removeChild(dialog);
  click(below, 2);
  expect(onPress).not.toHaveBeenCalled();
  click(below, 1);
  click(below, 2);
  expect(onPress).toHaveBeenCalledTimes(2);
});
