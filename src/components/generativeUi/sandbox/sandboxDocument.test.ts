import { expect, test } from 'vitest';
import { buildSandboxDocument, htmlTitle, sanitizeSource } from './sandboxDocument';

const theme = {
  dark: true,
  text: '#eee',
  muted: '#999',
  bg: '#111',
  panel: '#222',
  accent: '#00f',
  accentOn: '#fff',
  divider: '#333',
};
const build = (source: string) =>
  buildSandboxDocument(source, { nonce: 'n', theme, autoResize: true, applyWidgetChrome: true });
/** The document with "#" in place of what the sandbox adds. */
const outline = (source: string) => build(source).replace(/\n<meta charset[\s\S]*?<\/script>/, '#');

test('browsers apply the policy, whatever the page begins with', () => {
  const wrapped = (page: string) => `<!doctype html>\n<html><head>#</head><body>${page}</body></html>`;
  const cases: [source: string, expected: string][] = [
    ['<HEAD lang="a>b">x', '<HEAD lang="a>b">#x'],
    [' <!doctype html>\n<html lang=en><head><p>', ' <!doctype html>\n<html lang=en><head>#<p>'],
    ['<html>$& $1', '<html><head>#</head>$& $1'],
    ...[
      'hello',
      '<!-- <head> -->',
      '<p></p><head></head>',
      '<header>',
      '\u00a0<head>',
      '<script></script><head>',
    ].map((page): [string, string] => [page, wrapped(page)]),
    ["<html data-x='<head>'>", "<html data-x='<head>'><head>#</head>"],
  ];
  for (const [source, expected] of cases) expect(outline(source)).toBe(expected);
});

test('only tags that work against the sandbox are removed', () => {
  const kept = '<base-card><META name="refresh"><metadata>1 < 2 <meta';
  const dropped = [
    '<base href="/">',
    "<meta HTTP-EQUIV = 'Refresh' content=0>",
    '<meta content="a" http-equiv=content-security-policy>',
  ];
  expect(sanitizeSource(dropped.join('') + kept)).toBe(kept);
});

test('a malicious source takes no longer than others', () => {
  const sources = ['<meta ', '<base a', '<html a', '<head "', '<html a="', '<!doctype '].map((piece) =>
    piece.repeat(20_000),
  );
  sources.push(`<meta http-equiv=${' '.repeat(200_000)}>`);
  const started = performance.now();
  for (const source of sources) build(source);
  // Each source would take minutes if the search started again at every tag.
  expect(performance.now() - started).toBeLessThan(2000);
});

test('a title is used when it is short and plain', () => {
  expect(htmlTitle('<p><TITLE> Garden </TITLE>')).toBe('Garden');
  for (const html of [`<title>${'a'.repeat(81)}</title>`, '<title lang="en">a</title>', '']) {
    expect(htmlTitle(html)).toBe('');
  }
});
