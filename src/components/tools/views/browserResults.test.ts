/*
 * Checks how browser commands and screen actions are put into short text. Results pass through
 * browserResultData before summarizeData, as the summary expects the data without its envelope.
 */
import { expect, it } from 'vitest';
import {
  browserResultData,
  browserScreenshotPath,
  parseScreenResult,
  readArgs,
  summarizeData,
} from './browserResults';

it('shows the arguments of a command, and nothing that only steers the tool', () => {
  // The url occurs twice: the one in args wins but keeps the earlier place, so it still comes
  // first. The null is dropped.
  const args = { url: 'https://b.example', depth: 3, filter: { role: 'link' }, none: null };
  expect(readArgs({ command: 'open', url: 'https://a.example', __trace: 1, cwd: '/', args })).toEqual([
    ['url', 'https://b.example'],
    ['depth', '3'],
    ['filter', '{"role":"link"}'],
  ]);
});

// Text is parsed only if it begins with a bracket or brace, so the plain sentence in the last row
// has no summary.
it.each<[string, unknown, string]>([
  ['tabs', { data: [1, 2, 3] }, '3 tabs'],
  ['links', '[1, 2]', '2 items'],
  ['open', { data: { title: 'Seeds', url: '' } }, 'Seeds'],
  ['snapshot', { snapshotId: 's1', stats: { nodeCount: 512 } }, '512 nodes · s1'],
  ['snapshot', { snapshotId: 's1' }, 's1'],
  ['js', { data: true }, 'true'],
  ['open', 'The page is open.', ''],
])('sums up what "%s" returned as %j', (command, result, summary) => {
  expect(summarizeData(command, browserResultData(result))).toBe(summary);
});

it('knows a screenshot by its path', () => {
  // The path is looked at first, but .gif is not among the accepted extensions; upper case is.
  expect(browserScreenshotPath({ path: 'page.gif', file: 'page.PNG' })).toBe('page.PNG');
  expect(browserScreenshotPath(['page.png'])).toBeUndefined();
});

it('takes a result of the screen for a picture only where it holds one', () => {
  const shot = { type: 'screenshot', image_path: '/a.png', screen_size: [800, 600] };
  expect(parseScreenResult(JSON.stringify(shot))).toEqual(shot);
  // Without the screenshot type or a list of images, the object becomes a line of JSON.
  expect(parseScreenResult({ type: 'other', image_path: '/a.png' })).toBe(
    '{"type":"other","image_path":"/a.png"}',
  );
  expect(parseScreenResult('Clicked.')).toBe('Clicked.');
  expect(parseScreenResult(undefined)).toBe('');
});
