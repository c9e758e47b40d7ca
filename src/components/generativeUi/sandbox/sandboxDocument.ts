/** Builds a sandbox document from an untrusted page, with the app's colours and the bridge to the app. */
import { buildMcpAppsClientBootstrapScript } from './mcpAppsClientScript';
import { SANDBOX_CSP } from './pageWalls';
import { rootStyles, type SandboxTheme } from './sandboxTheme';

export type SandboxDocumentOptions = {
  nonce: string;
  theme: SandboxTheme;
  /** Whether the page reports its height. */
  autoResize: boolean;
  /** Whether the page gets the app's styles. */
  applyWidgetChrome: boolean;
};

const SPACE = '[ \\t\\n\\f\\r]';
const ATTRIBUTES =
  `(?:${SPACE}+[^ \\t\\n\\f\\r"'<>/=]+` +
  `(?:${SPACE}*=${SPACE}*(?:"[^"]*"|'[^']*'|[^ \\t\\n\\f\\r"'=<>\`]+))?)*${SPACE}*`;
const START = `^${SPACE}*(?:<!doctype[^>]*>${SPACE}*)?`;
/**
 * Only matches start tags at the very beginning. Anywhere else, as in a comment or an attribute, browsers would not
 * treat them as the start of the head.
 */
const HEAD_START = new RegExp(`${START}(?:<html${ATTRIBUTES}>${SPACE}*)?<head${ATTRIBUTES}>`, 'i');
const HTML_START = new RegExp(`${START}<html${ATTRIBUTES}>`, 'i');

/** A frame that grows with its page needs no scroll bars until it has reached its maximum height. */
const WIDGET_CHROME = `
html,body{margin:0;padding:0;background:transparent;color:var(--c-text);overflow-x:hidden;
font:15px/1.5 system-ui,-apple-system,BlinkMacSystemFont,"Segoe UI","PingFang SC",sans-serif}
html{overflow-y:hidden;accent-color:var(--c-accent)}
@media(min-height:720px){html{overflow-y:auto}}
body{padding:12px;box-sizing:border-box}
button{font:inherit;cursor:pointer;border-radius:999px;border:1px solid var(--c-border);background:var(--c-panel);
color:var(--c-text);padding:6px 14px}
button.primary{background:var(--c-accent);color:var(--c-accent-on);border-color:transparent}
input,select,textarea{font:inherit;color:var(--c-text);background:var(--c-panel);border:1px solid var(--c-border);
border-radius:10px;padding:6px 10px}
input[type=range]{padding:0;vertical-align:middle}
canvas{max-width:100%}`;

export function buildSandboxDocument(source: string, options: SandboxDocumentOptions): string {
  const page = sanitizeSource(source);
  const head = headBlock(options);
  // Joined without `replace`, which would treat patterns in the new text specially.
  const after = (start: string, block: string) => start + block + page.slice(start.length);
  const [headStart] = HEAD_START.exec(page) ?? [];
  if (headStart) return after(headStart, head);
  const [htmlStart] = HTML_START.exec(page) ?? [];
  if (htmlStart) return after(htmlStart, `<head>${head}</head>`);
  return `<!doctype html>\n<html><head>${head}</head><body>${page}</body></html>`;
}

export function buildWidgetDocument(source: string, theme: SandboxTheme, nonce: string): string {
  return buildSandboxDocument(source, { nonce, theme, autoResize: true, applyWidgetChrome: true });
}

function headBlock({ nonce, theme, autoResize, applyWidgetChrome }: SandboxDocumentOptions): string {
  const styles = Object.entries(rootStyles(theme)).map(([name, value]) => `${name}:${value}`);
  return `
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${SANDBOX_CSP}">
<meta name="referrer" content="no-referrer">
<meta name="viewport" content="width=device-width,initial-scale=1">
<style>:root{${styles.join(';')}}${applyWidgetChrome ? WIDGET_CHROME : ''}</style>
${buildMcpAppsClientBootstrapScript(nonce, theme, autoResize)}`;
}

/** Removes the tags that only work against the sandbox. The sandbox itself doesn't depend on this. */
export function sanitizeSource(source: string): string {
  // No tag ends after the last ">", and searching for the end of each "<meta" would take forever.
  const end = source.lastIndexOf('>') + 1;
  const cleaned = source.slice(0, end).replace(/<(base|meta)(?=[\s/>])[^>]*>/gi, (tag, name: string) => {
    const dropped = name.toLowerCase() === 'base' || DROPPED_META.test(tag);
    return dropped ? '' : tag;
  });
  return cleaned + source.slice(end);
}

const DROPPED_META = /http-equiv\s*=\s*(?:["']\s*)?(?:refresh|content-security-policy)(?![\w-])/i;

/** The page's own title, when it is short and plain. */
export function htmlTitle(html: string): string {
  return /<title>([^<]{1,80})<\/title>/i.exec(html)?.[1]?.trim() ?? '';
}
