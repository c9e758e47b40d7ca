/** Lets screen readers say what happened where their user is not reading. */

/** Screen readers announce only what is added to a region that they know. */
const KNOWN_AFTER_MS = 100;
const KEPT_MS = 10_000;

const region = typeof document === 'undefined' ? null : createRegion();

export function announce(words: string): void {
  if (!region || !words) return;
  const text = document.createElement('p');
  text.textContent = words;
  setTimeout(() => region.append(text), KNOWN_AFTER_MS);
  setTimeout(() => text.remove(), KNOWN_AFTER_MS + KEPT_MS);
}

function createRegion(): HTMLElement {
  const host = document.createElement('div');
  host.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
  document.body.append(host);
  const created = document.createElement('div');
  created.setAttribute('role', 'log');
  // Apart from the page, in which the same words often stand too: nobody should copy or find them twice.
  host.attachShadow({ mode: 'closed' }).append(created);
  return created;
}
