import { describe, expect, test } from 'vitest';
import {
  darken,
  flatten,
  formatColor,
  judgeContrast,
  lighten,
  parseColor,
  type Rgba,
  readableOn,
} from './colorMath';
import { hsvToRgb, rgbToHsv } from './colorPicking';

const read = (text: string): Rgba => parseColor(text) ?? expect.fail(`${text} is a colour`);

describe('reading', () => {
  test.each([
    ['#0aF', [0, 170, 255, 1]],
    ['#0af8', [0, 170, 255, 136 / 255]],
    ['#00AAff', [0, 170, 255, 1]],
    ['#00aaff80', [0, 170, 255, 128 / 255]],
    ['rgb(1,2,3)', [1, 2, 3, 1]],
    ['rgba(300, 0, 17, 0.08)', [255, 0, 17, 0.08]],
    ['rgb(1 2 3 / .5)', [1, 2, 3, 0.5]],
  ])('%s', (text, [r, g, b, a]) => {
    expect(parseColor(text)).toEqual({ r, g, b, a });
  });

  // A colour goes into the page's style sheet as it is written.
  test.each([
    '',
    'red',
    '#12345',
    '#fff;}',
    ' #fff',
    'rgb(1,2)',
    'rgb(1, 2 3)',
    'rgb(1,2,3);color:red',
    'transparent',
  ])('no colour: "%s"', (text) => {
    expect(parseColor(text)).toBeNull();
  });
});

test('what is written is read back, see-through colours included', () => {
  for (const text of ['#0a0b0c', 'rgba(17, 17, 17, 0.14)']) expect(formatColor(read(text))).toBe(text);
});

test('a grey moves by the stated share of the range, and stops at white and black', () => {
  expect(formatColor(lighten(read('#202020'), 51 / 255))).toBe('#535353');
  expect(formatColor(darken(read('#535353'), 51 / 255))).toBe('#202020');
  expect(formatColor(lighten(read('#f0f0f0'), 0.5))).toBe('#ffffff');
  expect(formatColor(darken(read('#000000'), 0.5))).toBe('#000000');
});

test('a veil laid over an opaque colour becomes opaque', () => {
  expect(formatColor(flatten(read('rgba(255, 255, 255, 0.5)'), read('#000000')))).toBe('#808080');
});

test('text on any accent passes for normal text', () => {
  for (let h = 0; h < 360; h += 15) {
    for (const v of [0.2, 0.5, 0.8, 1]) {
      const accent = formatColor(hsvToRgb({ h, s: 0.9, v }));
      expect(judgeContrast(readableOn(read(accent)), accent)?.ratio, accent).toBeGreaterThan(4.3);
    }
  }
});

test('the colour picker gives back the colour it was opened with', () => {
  for (const text of ['#cc5049', '#40a920', '#368ad1', '#c7508b', '#ffffff', '#000000']) {
    expect(formatColor(hsvToRgb(rgbToHsv(read(text))))).toBe(text);
  }
});
