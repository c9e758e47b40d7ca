/** The layout of the few pages that the platform itself shows. */
import type { Reply } from './http';

/**
 * The `[hidden]` rule is needed because `form` sets `display: grid`, which would otherwise show a
 * hidden form. `light-dark()` picks its colours by the `color-scheme` on `:root`.
 */
const STYLE = `
:root { color-scheme: light dark; font: 16px/1.5 system-ui, sans-serif; --line: light-dark(#0002, #fff3); }
* { box-sizing: border-box; margin: 0; }
body { min-height: 100dvh; display: grid; place-items: center; padding: 16px; background: light-dark(#f5f5f5, #111); }
main { display: grid; gap: 8px; width: min(400px, 100%); padding: 24px; border: 1px solid var(--line);
  border-radius: 24px; background: light-dark(#fff, #1c1c1e); }
small { font-size: 12px; font-weight: 600; letter-spacing: 0.06em; text-transform: uppercase; }
small, p { color: light-dark(#555, #aaa); }
h1 { font-size: 28px; line-height: 1.2; font-weight: 600; }
form { display: grid; gap: 8px; }
[hidden] { display: none; }
label { margin-top: 8px; font-size: 14px; font-weight: 600; }
input, button { height: 46px; padding: 0 12px; border: 1px solid var(--line); font: inherit; color: inherit; background: none; }
input { border-radius: 12px; }
button { border-radius: 23px; font-weight: 600; cursor: pointer; }
.primary { background: CanvasText; color: Canvas; }
.quiet { border: 0; font-size: 14px; }
[role=alert] { font-size: 14px; color: light-dark(#c62828, #ff8a80); }`;

/** Title and content are HTML. Escape everything that came with a request with `escaped`. */
export function htmlPage(title: string, content: string): Reply & { body: string } {
  // The title appears twice, in the tab and as the heading, so it must be valid in both. The empty
  // `data:` icon spares the server a request for a favicon, and `DENY` keeps other pages from
  // framing this one.
  return {
    headers: { 'Content-Type': 'text/html; charset=utf-8', 'X-Frame-Options': 'DENY' },
    body: `<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<title>${title}</title>
<style>${STYLE}</style>
<main><small>Local platform</small><h1>${title}</h1>${content}</main>`,
  };
}

/**
 * Turns "<" into "&#60;". One pass handles all four characters, so the ampersands it adds aren't
 * escaped again. Apostrophes stay, so an attribute that holds the result needs double quotes.
 */
export function escaped(text: string): string {
  return text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
}
