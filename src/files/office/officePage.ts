/** The page of an office document: text and pictures only. Nothing in the document can run or reach the network. */
import { randomUUID } from '@/utils/randomUUID';

const ESCAPES = new Map([
  ['&', '&amp;'],
  ['<', '&lt;'],
  ['>', '&gt;'],
  ['"', '&quot;'],
  ["'", '&#39;'],
]);

const LINK = 'link:';

/** What a page says that can't show its document. */
export const OFFICE_PAGE_FAILED = 'failed';

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => ESCAPES.get(character) ?? '');
}

/** Tells the reader that the document goes on after the end of the page. The notice stays in view while the page scrolls. */
export function restNotice(words: string): string {
  return `<p class="rest">${escapeHtml(words)}</p>`;
}

/** `body`, `style` and `script` are ours, with all texts of the document escaped. */
export function officePage(title: string, body: string, style: string, script = ''): string {
  const nonce = randomUUID();
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src data:; style-src 'unsafe-inline'; script-src 'nonce-${nonce}'">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)}</title>
<style>
/* The app's own colour shows around the paper. */
html { color-scheme: light dark; }
body { margin: 0; color: #1c1c1e; font: 15px/1.5 system-ui, sans-serif; overflow-wrap: anywhere; }
a { color: #0b63ce; }
.rest { position: sticky; bottom: 0; left: 0; margin: 0; padding: 8px 12px; background: #f5f5f7; color: #6b6b70; }
${style}</style>
</head>
<body>
${body}
<script nonce="${nonce}">
// The page itself goes nowhere: the app opens its links.
addEventListener('click', (event) => {
  const href = event.target.closest('a')?.getAttribute('href');
  if (!href || href.startsWith('#')) return;
  event.preventDefault();
  parent.postMessage('${LINK}' + href, '*');
});
${script}</script>
</body>
</html>`;
}

/** The address that a press in the page asks for; null for any other message. */
export function officePageLink(message: unknown): string | null {
  return typeof message === 'string' && message.startsWith(LINK) ? message.slice(LINK.length) : null;
}
