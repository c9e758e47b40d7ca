/*
 * Keeps a test app open with a phone-sized and a desktop-sized page, and runs the body of each
 * HTTP request as a script against them. The reply holds what the script printed, its result or
 * error, and the log entries gathered since the previous reply. One shared object carries state
 * from request to request.
 */
import { createServer } from 'node:http';
import { startTestApp, signIn } from '../e2e/support/app';
import * as lists from '../e2e/support/chatList';
import * as sidebar from '../e2e/support/sidebar';
const log: string[] = [];
const app = await startTestApp({ withLaptop: true, buildSettings: { NORVO_HOSTED_MACHINES: 'on' }, log: (m: string) => log.push('[platform] ' + m) } as any);

const watch = (page: any, name: string) => {
  page.on('console', (m: any) => { if (m.type() !== 'log' && m.type() !== 'debug' && m.type() !== 'info') log.push(`[${name} ${m.type()}] ${m.text().slice(0, 400)}`); });
  page.on('pageerror', (e: any) => log.push(`[${name} PAGEERROR] ${String(e.stack).slice(0, 800)}`));
  page.on('response', (r: any) => { if (r.status() >= 400) log.push(`[${name} ${r.status()}] ${r.request().method()} ${r.url()}`); });
};
/**
 * Async functions have no global constructor, so it is taken from the prototype of one.
 */
const A = Object.getPrototypeOf(async function () {}).constructor;
const state: any = { app, signIn, watch, ...lists, ...sidebar, log, platform: app.platform };
state.phone = await app.open({ viewport: { width: 390, height: 844 } } as any);
state.desk = await app.open({ viewport: { width: 1280, height: 800 } } as any);
for (const n of ['phone', 'desk']) watch(state[n], n);
await state.phone.setViewportSize({ width: 390, height: 844 });
await state.desk.setViewportSize({ width: 1280, height: 800 });
for (const n of ['phone', 'desk']) {
  const page = state[n];
  let i = 0;
  state[n === 'phone' ? 'ps' : 'ds'] = async (name: string) => { await page.waitForTimeout(500); await page.screenshot({ path: `/tmp/you/${n}-${name}.png` }); };
  page.setDefaultTimeout(8000);
}
createServer(async (q, r) => {
  let b = ''; for await (const c of q) b += c;
  const out: string[] = []; const print = (...x: any[]) => out.push(x.map((v) => typeof v === 'string' ? v : JSON.stringify(v)).join(' '));
  // A function built from text is sloppy even inside a module, which permits `with`; through it,
  // scripts reach `desk` or `log` by name. The line break keeps a final line comment from hiding
  // the closing brace.
  try { const v = await new A('s', 'print', `with(s){ return await (async()=>{${b}\n})() }`)(state, print); if (v !== undefined) print(v); } catch (e: any) { print('ERR ' + String(e.message).slice(0, 700)); }
  r.end(out.join('\n') + '\n' + log.splice(0).join('\n') + '\n');
}).listen(7719, () => console.log('ready', process.pid));
