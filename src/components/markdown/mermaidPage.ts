/** The page that shows a diagram, and the messages that it sends to the app. */
import { isJsonObject } from '@/utils/json';

export type PageLook = { background: string; color: string };

export const PAGE_PADDING = 16;

/** How the library draws. A source that it can't parse is shown as text. */
export function mermaidOptions(isDark: boolean) {
  return {
    startOnLoad: false,
    theme: isDark ? 'dark' : 'default',
    suppressErrorRendering: true,
    // Larger diagrams would take too long to lay out.
    maxTextSize: 20_000,
    maxEdges: 250,
  };
}

/** `content` is markup: a drawing, or the source. `script` may replace it with a drawing. */
export function buildMermaidPage(content: string, { background, color }: PageLook, script = ''): string {
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>
body { margin: 0; padding: ${PAGE_PADDING}px; background: ${background}; color: ${color}; }
#diagram { width: 100%; font-family: system-ui, sans-serif; }
pre { margin: 0; font: 14px/1.5 monospace; white-space: pre-wrap; overflow-wrap: anywhere; }
svg { display: block; margin: 0 auto; max-width: 100%; height: auto; }
</style>
</head>
<body>
<div id="diagram">${content}</div>
<script>
const diagram = document.getElementById('diagram');
const reportHeight = () => {
  const height = Math.ceil(document.body.getBoundingClientRect().height);
  parent.postMessage(JSON.stringify({ type: 'dimensions', height }), '*');
};
const followHeight = () => new ResizeObserver(reportHeight).observe(document.body);
</script>
<script>${script || 'followHeight();'}</script>
</body>
</html>`;
}

/** Builds a page that draws the diagram itself. */
export function buildDrawingPage(source: string, look: PageLook, library: string, isDark: boolean): string {
  const script = `${library}
mermaid.initialize(${JSON.stringify(mermaidOptions(isDark))});
mermaid.mount(diagram, diagram.textContent, { availableWidth: true }).ready.catch(() => {}).then(followHeight);`;
  return buildMermaidPage(sourceMarkup(source), look, script);
}

/** Null for any other message. */
export function mermaidPageHeight(message: unknown): number | null {
  if (!isJsonObject(message) || message.type !== 'dimensions') return null;
  return typeof message.height === 'number' && Number.isFinite(message.height) ? message.height : null;
}

export function sourceMarkup(source: string): string {
  return `<pre>${source.replace(/[&<>]/g, (character) => `&#${character.charCodeAt(0)};`)}</pre>`;
}
