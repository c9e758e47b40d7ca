import { readFileSync } from 'node:fs';

const BRIDGE = readFileSync(new URL('./bridge.js', import.meta.url), 'utf8');

/** The app reads its build settings from the environment first, where a page has one. */
export function pageBridge(buildSettings: Record<string, string>): string {
  const env = JSON.stringify(buildSettings).replaceAll('<', '\\u003c');
  return Object.keys(buildSettings).length > 0 ? `process = { env: ${env} };\n${BRIDGE}` : BRIDGE;
}

/** Puts the bridge in front of the page's own scripts. */
export function withPageBridge(html: string, bridge: string): string {
  return html.replace('<script', () => `<script>${bridge}</script>\n<script`);
}
