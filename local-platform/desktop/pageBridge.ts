import { readFileSync } from 'node:fs';

const BRIDGE = readFileSync(new URL('./bridge.js', import.meta.url), 'utf8');

/** The script of the bridge, with the build settings that the app then reads in place of its own. */
export function pageBridge(buildSettings: Record<string, string>): string {
  const env = JSON.stringify(buildSettings).replaceAll('<', '\\u003c');
  return Object.keys(buildSettings).length > 0 ? `process = { env: ${env} };\n${BRIDGE}` : BRIDGE;
}

/** Inserts the bridge before the page's own scripts. */
export function withPageBridge(html: string, bridge: string): string {
  return html.replace('<script', () => `<script>${bridge}</script>\n<script`);
}
