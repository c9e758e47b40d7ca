import { readFileSync } from 'node:fs';

export const PAGE_BRIDGE = readFileSync(new URL('./bridge.js', import.meta.url), 'utf8');

/** Puts the bridge in front of the page's own scripts. */
export function withPageBridge(html: string): string {
  return html.replace('<script', () => `<script>${PAGE_BRIDGE}</script>\n<script`);
}
