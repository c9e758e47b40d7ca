/*
 * Tries out generated interfaces and HTML widgets in a real browser and prints what it measures.
 * The first argument can choose `grow`, `walk` or `resize`, each of which ends the process when it
 * is done. Otherwise the blocks in `heavy` are timed one after the other, limited to the names
 * given as arguments, if there are any. All of them get their page from `chatWith`, which starts a
 * new session in the one shared app.
 */
import { startTestApp, DESKTOP, PHONE } from '../e2e/support/app';
import { openChat } from '../e2e/support/chatList';
const app = await startTestApp();
const { machine } = app.platform;
const call = async (scope: string, method: string, params: Record<string, unknown>) => (await machine.call({ scope, method, params })) as { sessionId: string };
/**
 * The order matters: a first message goes out before the page opens, and the observer is in place
 * before `text` is sent, so `tasks` covers the time in which that text is drawn.
 */
export async function chatWith(text: string, window?: object) {
  const { sessionId } = await call(machine.id, 'spawn-pellu-session', { directory: '~' });
  const say = (words: string) => call(sessionId, 'queue-message', { id: crypto.randomUUID(), text: words });
  await say('Well, fast');
  const page = await openChat(app, sessionId, window);
  page.on('pageerror', (e) => console.log('PAGEERROR', e.message.slice(0, 300)));
  // Browsers report a task as long from 50 ms on. The list lives in the page, so a reload would
  // lose it.
  await page.evaluate(`globalThis.tasks = []; new PerformanceObserver((l) => { for (const e of l.getEntries()) tasks.push(Math.round(e.duration)); }).observe({ type: 'longtask' })`);
  await say(text);
  return { page, say, sessionId, chat: page.getByTestId(`conversation-${sessionId}`) };
}
const only = process.argv.slice(2);
const ui = (spec: unknown) => '```ui\n' + JSON.stringify(spec) + '\n```';
const a2 = (m: unknown) => '```a2ui\n' + JSON.stringify(m) + '\n```';
/**
 * Counts from 0 to 96 and starts again, so `numbers(100)` ends in 0, 1, 2.
 */
const numbers = (n: number) => Array.from({ length: n }, (_, i) => i % 97);
/**
 * The random id keeps surfaces from different calls apart.
 */
const surf = (components: unknown[], dataModel = {}) => a2({ version: '1.0', createSurface: { surfaceId: 's' + Math.random(), dataModel, components } });
/**
 * The `ui` blocks are mostly large through sheer length, such as 20,000 values in one chart. In
 * those that start with `a2`, both the column's children and the component inside refer to the
 * same `/rows`, so 300 entries can multiply.
 */
const heavy: Record<string, string> = {
  plain: ui(['hello']),
  bars: ui([{ type: 'chart', kind: 'bar', values: numbers(20000) }]),
  line: ui([{ type: 'chart', kind: 'line', values: numbers(20000) }]),
  pie: ui([{ type: 'chart', kind: 'pie', labels: numbers(5000), values: numbers(5000) }]),
  tables: ui({ state: { rows: Array.from({ length: 500 }, (_, a) => ({ a, b: 1, c: 2 })), l: numbers(200) }, body: [{ type: 'table', each: 'l', columns: ['a', 'b', 'c'], rows: '{rows}' }] }),
  options: ui([{ type: 'select', bind: 'x', options: numbers(20000) }]),
  list: ui([{ type: 'list', items: numbers(20000) }]),
  tabs: ui([{ type: 'tabs', tabs: numbers(10000).map((label) => ({ label })) }]),
  a2tables: surf([{ id: 'root', component: 'Column', children: { componentId: 't', path: '/rows' } }, { id: 't', component: 'DataTable', columns: ['a', 'b'], rows: { '@path': '/rows' } }], { rows: Array.from({ length: 300 }, (_, a) => ({ a, b: 1 })) }),
  a2options: surf([{ id: 'root', component: 'Column', children: { componentId: 't', path: '/rows' } }, { id: 't', component: 'ChoicePicker', options: { '@path': '/rows' }, value: 1 }], { rows: numbers(300) }),
  a2bars: surf([{ id: 'root', component: 'Column', children: { componentId: 't', path: '/rows' } }, { id: 't', component: 'Chart', kind: 'bar', values: { '@path': '/rows' } }], { rows: numbers(300) }),
};

const widget = (html: string) => '```html-widget\n' + html + '\n```';
const heights = (page: any) => page.locator('iframe').evaluateAll((all: any[]) => all.map((f) => f.getBoundingClientRect().height));
if (only[0] === 'grow') {
  // The milliseconds between two added rows. With 100, the twenty rows take about two seconds.
  for (const every of [5, 16, 40, 100]) {
    const { page, chat } = await chatWith(widget(`<title>Grows</title><ol id=l></ol><script>let n = 0; const t = setInterval(() => { l.insertAdjacentHTML('beforeend', '<li>row ' + n); if (++n === 20) { clearInterval(t); document.title='done'; } }, ${every})</script>`));
    const frame = page.locator('iframe').contentFrame();
    // Counting starts at 0, so this is the twentieth and last row.
    await frame.locator('li').nth(19).waitFor();
    await page.waitForTimeout(1500);
    // The frame's height stands beside the height of its content, so that the two can be compared.
    console.log(every, await heights(page), 'content', await frame.locator('html').evaluate((h) => [h.scrollHeight, h.style.overflowY]));
    await page.context().close();
  }
  process.exit(0);
}

if (only[0] === 'walk') {
  const { page, say, chat } = await chatWith('panel, fast');
  const slider = chat.getByRole('slider', { name: 'Beds' }).last();
  const panel = chat.getByTestId('inline-ui').last();
  await panel.waitFor();
  console.log('streaming panel', JSON.stringify(await panel.innerText()));
  await slider.waitFor({ timeout: 60000 });
  await slider.focus(); for (let i = 0; i < 3; i++) await page.keyboard.press('ArrowRight');
  // Counts the panels inside finished bubbles. Zero means that the answer was still streaming
  // while the slider was moved.
  const live = await chat.getByTestId('agent-bubble').getByTestId('inline-ui').count();
  // Looks the panel up anew on each call, so it also works after the streamed panel has given way
  // to the settled one.
  const title = () => chat.getByTestId('inline-ui').last().getByRole('heading').first().textContent();
  console.log('settled already', live, await title());
  await chat.getByTestId('agent-bubble').getByTestId('inline-ui').waitFor({ timeout: 60000 });
  await page.waitForTimeout(1000);
  console.log('after settling', await title(), 'focus', await page.evaluate('document.activeElement?.getAttribute("role")'));
  await say('surface, slow');
  const name = chat.getByLabel('Name').last();
  await name.waitFor({ timeout: 60000 }); await name.pressSequentially('Ann');
  console.log('surface settled already', await chat.getByTestId('agent-bubble').getByTestId('a2ui-surface').count());
  await chat.getByTestId('agent-bubble').getByTestId('a2ui-surface').waitFor({ timeout: 60000 });
  // Typing goes on after the surface has settled. The whole name is printed only if the field kept
  // its first part.
  await name.pressSequentially(' Berg');
  console.log('name', await name.inputValue());
  // a narrower window of the same shell, the theme
  await say('widget, fast');
  await chat.getByTestId('html-widget-page').waitFor(); await page.waitForTimeout(4000);
  const body = chat.getByTestId('html-widget-page').contentFrame().locator('body');
  // Marks the widget's running page. If one of the next steps loads the frame again, the 7 is
  // gone.
  await body.evaluate('moves = 7');
  await page.setViewportSize({ width: 1000, height: 700 }); await page.waitForTimeout(700);
  console.log('moves after resize', await body.evaluate('moves'));
  await page.emulateMedia({ colorScheme: 'dark' }); await page.waitForTimeout(300);
  console.log('moves after theme', await body.evaluate('moves'));
  // scroll away and back
  const list = chat.getByTestId('chat-list');
  // Scrolling to the top and back shows whether the widget survives being out of view.
  await list.evaluate((l) => { l.scrollTop = 0; }); await page.waitForTimeout(800);
  await list.evaluate((l) => { l.scrollTop = l.scrollHeight; }); await page.waitForTimeout(800);
  console.log('moves after scrolling', await body.evaluate('moves'), 'panel', await chat.getByTestId('inline-ui').first().getByRole('heading').first().textContent());
  await page.setViewportSize({ width: 390, height: 800 }); await page.waitForTimeout(1500);
  console.log('moves after phone width', await body.evaluate('moves'), 'name', await chat.getByLabel('Name').last().inputValue());
  await page.reload(); await page.waitForTimeout(3000);
  console.log('after reload', await chat.getByTestId('html-widget').count());
  process.exit(0);
}

if (only[0] === 'resize') {
  const { page, say, chat } = await chatWith('widget, fast');
  await chat.getByTestId('html-widget-page').waitFor(); await page.waitForTimeout(4000);
  const body = chat.getByTestId('html-widget-page').contentFrame().locator('body');
  await body.evaluate('moves = 7');
  console.log('before', await body.evaluate('moves'));
  // Keeps the widget's element and all its ancestors, to find out later which of them were
  // replaced.
  await page.evaluate(`globalThis.chain = []; for (let e = document.querySelector('[data-testid=html-widget-page]'); e; e = e.parentElement) chain.push(e)`);
  await page.setViewportSize({ width: 1240, height: 700 }); await page.waitForTimeout(700);
  // An element that is no longer connected was taken out of the document. The first `IN` after the
  // `out` ones is the closest ancestor that survived.
  console.log(await page.evaluate(`chain.map((e) => (e.isConnected ? 'IN ' : 'out ') + (e.dataset.testid ?? '') + ' ' + (e.dataset.anchorKey ?? '') + (e.id ?? '') + (e.getAttribute('role') ?? '')).join(' | ')`));
  // The repeated widths show what happens without a change of size, and the later ones go down in
  // small steps and then jump.
  for (const width of [1280, 1280, 1280, 1280, 1280, 1270, 1240, 1220, 1210, 1200, 1190, 1280, 1200, 1280]) {
    await page.setViewportSize({ width, height: 700 }); await page.waitForTimeout(700);
    console.log(width, await body.evaluate('moves'));
    // Sets the mark again, so that each printed line tells about one step only.
    await body.evaluate('moves = 7');
  }
  process.exit(0);
}
for (const [name, text] of Object.entries(heavy)) {
  if (only.length && !only.includes(name)) continue;
  const t = Date.now();
  const { page, chat } = await chatWith(text);
  try {
    await chat.getByTestId(name.startsWith('a2') ? 'a2ui-surface' : 'inline-ui').last().waitFor({ timeout: 60000 });
    await page.waitForTimeout(3000);
    // A page whose main thread is busy can't answer, so the wait ends after 40 seconds with a text
    // in place of the list.
    const tasks = await Promise.race([page.evaluate('tasks') as Promise<number[]>, new Promise<string>((r) => setTimeout(() => r('FROZEN > 40 s'), 40000))]);
    // The elapsed time includes opening the chat and the fixed three seconds. Tasks of 120 and 60
    // ms print as `longest 120 sum 180`, and an empty list gives 0 for both.
    console.log(name, text.length, Date.now() - t, Array.isArray(tasks) ? `longest ${Math.max(0, ...tasks)} sum ${tasks.reduce((a, b) => a + b, 0)}` : tasks);
  } catch (e) { console.log(name, 'FAILED', String(e).slice(0, 200)); }
  // Closing a frozen page could hang too, so the next block starts after five seconds at the
  // latest.
  await Promise.race([page.context().close(), new Promise((r) => setTimeout(r, 5000))]);
}
// Ends the process at once, although the app and the timers of the races above may still be
// running.
process.exit(0);
