// biome-ignore-all lint/suspicious/noTemplateCurlyInString: these are the templates of surfaces
// @vitest-environment happy-dom
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal } from '@/modal';
import { log } from '@/utils/debugLog';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { isJsonObject } from '@/utils/json';
import { TextIsFinal } from '../textIsFinal';
import { A2uiSurfaceBlock } from './A2uiSurfaceBlock';
import { getSessionA2uiStore } from './a2uiSurfaceStore';
import { BASIC_CATALOG_ID } from './catalogs';
import * as machineCalls from './sessionMachineCalls';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ bottom: 0 }) }));

const SAMPLES = 'node_modules/@a2ui/web_core/src/v1_0/schemas/catalogs/basic/examples';

type Component = { id: string; component: string; [property: string]: unknown };

const at = (path: string) => ({ '@path': path });
const created = (components: Component[], dataModel = {}, surfaceId = 'trip') =>
  JSON.stringify({ version: '1.0', createSurface: { surfaceId, dataModel, components } });
const column = (...children: Component[]): Component[] => [
  { id: 'root', component: 'Column', children: children.map(({ id }) => id) },
  ...children,
];

const labelOf = (control: HTMLElement) => control.getAttribute('aria-label') ?? control.textContent;

let sessions = 0;

/** Renders the blocks of a new conversation. They are the agent's, apart from those for which `show` gets a server. */
function draw(...sources: string[]) {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  const sessionId = `s${++sessions}`;
  const actions = { author: 'agent' as const, sessionId, onOpenUrl: vi.fn(), onSend: vi.fn() };
  const ofServer = (server: string) => ({ ...actions, author: 'tool' as const, server });
  const show = (blocks: string[], incomplete = false, servers: (string | undefined)[] = [], isHeard = true) =>
    act(() =>
      root.render(
        <TextIsFinal value={!incomplete}>
          {blocks.map((source, index) => {
            const server = servers[index];
            const drawn = server ? ofServer(server) : actions;
            const own = { source, incomplete, actions: isHeard ? drawn : { ...drawn, onSend: undefined } };
            return <A2uiSurfaceBlock key={index} {...own} />;
          })}
        </TextIsFinal>,
      ),
    );
  show(sources);
  onTestFinished(() => act(() => root.unmount()));
  const find = (selector: string) => page.querySelector<HTMLElement>(selector) ?? expect.fail(selector);
  return {
    ...actions,
    page,
    show,
    find,
    text: () => page.textContent,
    count: (selector: string) => page.querySelectorAll(selector).length,
    data: (surfaceId = 'trip') => getSessionA2uiStore(sessionId).getSurface(surfaceId)?.dataModel,
    press: (name: string) =>
      act(async () => {
        const named = [...document.querySelectorAll<HTMLElement>('[role], button')].filter(
          (control) => labelOf(control) === name,
        );
        (named.at(-1) ?? expect.fail(`nothing is called ${name}`)).click();
      }),
    type: (words: string, selector = 'input') =>
      act(async () => {
        const input = find(selector);
        Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, words);
        input.dispatchEvent(new Event('input', { bubbles: true }));
      }),
  };
}

/** The protocol's own samples contain "path" and "call" where our agents write "@path" and "@call". */
function inOurSpelling(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(inOurSpelling);
  if (!isJsonObject(value)) return value;
  const isBinding = typeof value.path === 'string' && Object.keys(value).length === 1;
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [
      isBinding || name === 'call' || name === 'checks' ? `@${name}` : name,
      inOurSpelling(member),
    ]),
  );
}

test("the protocol's own samples are rendered", () => {
  for (const file of readdirSync(SAMPLES)) {
    const { messages } = JSON.parse(readFileSync(join(SAMPLES, file), 'utf8'));
    const lines = messages.map((message: unknown) => JSON.stringify(inOurSpelling(message)));
    const { text, count } = draw(lines.join('\n'));
    expect(count('[data-testid=a2ui-surface] > *'), file).toBeGreaterThan(0);
    expect(text(), file).not.toMatch(/无法显示|undefined|\[object/);
  }
});

test('a form is filled in, checked and sent, and stays as it was filled in', async () => {
  const form = created(
    column(
      { id: 'name', component: 'TextField', label: 'Name', value: at('/name') },
      { id: 'age', component: 'TextField', label: 'Age', variant: 'number', value: at('/age') },
      {
        id: 'send',
        component: 'Button',
        label: 'Send',
        '@checks': [
          { condition: { '@call': 'required', args: { value: at('/name') } }, message: 'Who are you?' },
        ],
        action: { event: { name: 'sign', userMessage: at('/name') } },
      },
    ),
    { age: 4 },
  );
  const { show, type, press, onSend, text, data, find } = draw(form);
  expect(text()).toContain('Who are you?');
  await press('Send');
  expect(onSend).not.toHaveBeenCalled();

  await type('Ann');
  await type('', 'input[inputmode=decimal]');
  expect(text()).not.toContain('Who are you?');
  await press('Send');
  expect(onSend).toHaveBeenCalledExactlyOnceWith('Ann');

  show([]);
  show([form]);
  expect(find('input').getAttribute('value')).toBe('Ann');
  expect(data()).toEqual({ name: 'Ann', age: 0 });
});

test('what one types stays in its item while the agent changes the list, until one presses something', async () => {
  const form = created(
    [
      { id: 'root', component: 'Column', children: ['items', 'clear'] },
      { id: 'items', component: 'List', children: { componentId: 'item', path: '/items' } },
      { id: 'item', component: 'TextField', value: at('text') },
      {
        id: 'clear',
        component: 'Button',
        label: 'Clear',
        action: { functionCall: { '@call': 'updateDataModel', args: { path: '/items/1/text', value: '' } } },
      },
    ],
    { items: [{ text: 'milk' }] },
  );
  const { show, type, press, data, page } = draw(form);
  const [field] = page.querySelectorAll('input');
  await type('milk and eggs');
  const items = [{ text: 'tea' }, { text: 'milk' }];
  const update = { version: '1.0', updateDataModel: { surfaceId: 'trip', path: '/items', value: items } };
  show([form, JSON.stringify(update)]);
  expect(data()).toEqual({ items: [{ text: 'tea' }, { text: 'milk and eggs' }] });
  expect(page.querySelectorAll('input')[1]).toBe(field);
  await press('Clear');
  expect(data()).toEqual({ items: [{ text: 'tea' }, { text: '' }] });
});

test('a chosen tab stays while its block is replaced, but not for the same surface of another conversation', async () => {
  const tabs = ['Day', 'Week'].map((title) => ({ title }));
  const plan = created([{ id: 'root', component: 'Tabs', tabs }]);
  const { show, press, find } = draw(plan);
  const selected = () => find('[aria-selected=true]').textContent;
  await press('Week');
  show([]);
  show([plan]);
  expect(selected()).toBe('Week');
  show([]);
  expect(draw(plan).find('[aria-selected=true]').textContent).toBe('Day');
});

test('a control without initial data, or with a number outside its range, has the value that it shows', () => {
  const { data, text } = draw(
    created(
      column(
        { id: 'a', component: 'Slider', min: 5, value: at('/km') },
        { id: 'b', component: 'Stepper', min: 1, value: at('/nights') },
        { id: 'c', component: 'Stepper', min: 1, value: at('/rooms') },
        { id: 'd', component: 'Slider', min: 1, max: 5, value: at('/stars') },
      ),
      { rooms: 3, stars: 0 },
    ),
  );
  expect(text()).toBe('A2UI v1.05131');
  expect(data()).toEqual({ km: 5, nights: 1, rooms: 3, stars: 1 });
});

test('of several controls for one value, the one in use decides', async () => {
  const amount = { value: at('/amount') };
  const { data, type, press, find } = draw(
    created(
      column(
        { id: 'a', component: 'TextField', variant: 'number', ...amount },
        { id: 'b', component: 'Slider', min: 100, max: 1000, ...amount },
        { id: 'c', component: 'Slider', max: 10, ...amount },
        { id: 'd', component: 'Stepper', ...amount },
      ),
      { amount: 300 },
    ),
  );
  await type('7');
  expect(data()).toEqual({ amount: 7 });
  await press('increase');
  expect([data(), find('input').getAttribute('value')]).toEqual([{ amount: 8 }, '8']);
});

test('a slider whose range has changed writes the number that it now shows', async () => {
  const { data, press } = draw(
    created(
      column(
        { id: 'guests', component: 'Stepper', value: at('/guests') },
        { id: 'beds', component: 'Slider', min: at('/guests'), max: 9, value: at('/beds') },
      ),
      { guests: 1 },
    ),
  );
  expect(data()).toEqual({ guests: 1, beds: 1 });
  await press('increase');
  expect(data()).toEqual({ guests: 2, beds: 2 });
});

test('sliders whose ranges rule each other out come to rest', () => {
  const above = (path: string) => ({ '@call': 'calc', args: { expr: `${path} + 1` } });
  const { count } = draw(
    created(
      column(
        { id: 'a', component: 'Slider', min: above('b'), max: 1e9, value: at('/a') },
        { id: 'b', component: 'Slider', min: above('a'), max: 1e9, value: at('/b') },
      ),
      { a: 1, b: 1 },
    ),
  );
  expect(count('[role=slider], input')).toBe(2);
});

test.each([
  ['a short secret', '12', undefined],
  ['a secret that is corrected in a field that shows it', 'sesame', 'open sesame'],
])('%s stays hidden', async (_, typed, corrected) => {
  const userMessage = { '@call': 'formatString', args: { value: 'It is ${/pin}.' } };
  const { type, press, onSend } = draw(
    created(
      column(
        { id: 'hidden', component: 'TextField', variant: 'obscured', value: at('/pin') },
        { id: 'shown', component: 'TextField', value: at('/pin') },
        { id: 'send', component: 'Button', label: 'Send', action: { event: { userMessage } } },
      ),
    ),
  );
  await type(typed);
  if (corrected) await type(corrected, 'input:not([type=password])');
  await press('Send');
  expect(onSend.mock.calls).toEqual([['It is ••••••.']]);
});

test('a password that a switch shows while it is typed is hidden once it is sent', async () => {
  const variant = { '@call': 'calc', args: { expr: "show ? 'shortText' : 'obscured'" } };
  const context = { password: at('/pw') };
  const { type, press, onSend } = draw(
    created(
      column(
        { id: 'pw', component: 'TextField', variant, value: at('/pw') },
        { id: 'in', component: 'Button', label: 'Log in', action: { event: { name: 'log_in', context } } },
      ),
      { show: true },
    ),
  );
  await type('open sesame');
  await press('Log in');
  expect(withoutHiddenValues(String(onSend.mock.calls[0]?.[0]))).not.toContain('open sesame');
});

test('what was typed into a hidden field reaches the agent alone, and stays unread elsewhere', async () => {
  const event = (name: string, context: object) => ({
    event: { name, userMessage: { '@call': 'formatString', args: { value: `${name} as \${/pw}` } }, context },
  });
  const button = (id: string, action: object) => ({ id, component: 'Button', label: id, action });
  const start = { '@call': 'regexCapture', args: { value: at('/pw'), pattern: '^\\w+' } };
  const { type, press, onSend, onOpenUrl, count } = draw(
    created(
      column(
        { id: 'pw', component: 'TextField', variant: 'obscured', value: at('/pw') },
        button('Move', {
          functionCall: {
            '@call': 'updateDataModel',
            args: { updates: { '/copy': at('/pw'), '/start': start, '/pw': '' } },
          },
        }),
        button('Enter', event('Enter', { key: at('/copy'), start: at('/start'), door: 3 })),
        button('Unlock', {
          functionCall: { '@call': 'callMcpTool', args: { name: 'unlock', arguments: { key: at('/copy') } } },
        }),
        button('Visit', {
          functionCall: {
            '@call': 'openUrl',
            args: { url: { '@call': 'formatString', args: { value: 'https://a.example/?${/copy}' } } },
          },
        }),
        {
          id: 'image',
          component: 'Image',
          url: { '@call': 'formatString', args: { value: 'https://a.example/${/copy}' } },
        },
      ),
    ),
  );
  expect(count('img')).toBe(1);
  await type('open sesame');
  await press('Move');
  expect(count('img')).toBe(0);
  await press('Enter');
  const sent = String(onSend.mock.calls[0]?.[0]);
  expect(sent).toContain('"data":{"key":"open sesame","start":"open","door":3}');
  expect(withoutHiddenValues(sent)).not.toContain('open');

  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(false);
  await press('Visit');
  expect(confirm.mock.calls[0]?.[1]).toBe('https://a.example/?open sesame');
  expect(onOpenUrl).not.toHaveBeenCalled();

  const call = vi.spyOn(machineCalls, 'callSessionMcpTool');
  call.mockImplementation(async (_from, _tool, { key }) => Promise.reject(new Error(`No such key: ${key}`)));
  await press('Unlock');
  expect(call).toHaveBeenCalledOnce();
  expect(log.getLogs().at(-1)).toMatch(/an action failed/);
  expect(log.getLogs().join()).not.toContain('sesame');
});

test('a pressed choice is sent at once, and one that is moved by keys when it rests or another control is used', async () => {
  const userMessage = { '@call': 'formatString', args: { value: 'Go by ${/way}.' } };
  const { press, onSend } = draw(
    created(
      column(
        {
          id: 'way',
          component: 'ChoicePicker',
          options: ['boat', 'train', 'bus'],
          value: at('/way'),
          action: { event: { name: 'way', userMessage } },
        },
        { id: 'done', component: 'Button', label: 'Done', action: { event: { userMessage: 'Done.' } } },
      ),
    ),
  );
  const moveOn = () => {
    const key = new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true });
    act(() => void document.querySelector('[aria-checked=true]')?.dispatchEvent(key));
  };
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sent = () => onSend.mock.calls.flat().join(' ');
  await press('boat');
  expect(sent()).toBe('Go by boat.');
  moveOn();
  moveOn();
  expect(sent()).toBe('Go by boat.');
  await vi.runAllTimersAsync();
  expect(sent()).toBe('Go by boat. Go by bus.');
  moveOn();
  moveOn();
  await press('Done');
  await vi.runAllTimersAsync();
  expect(sent()).toBe('Go by boat. Go by bus. Go by train. Done.');
});

test('a later block changes the surface of an earlier one, and only shows a notice itself', () => {
  const form = created(column({ id: 'state', component: 'Text', text: at('/state') }), { state: 'open' });
  const { show, text } = draw(form);
  const update = { surfaceId: 'trip', path: '/state', value: 'booked' };
  show([
    form,
    JSON.stringify([
      { version: '1.0', updateDataModel: update },
      { version: '1.0', updateDataModel: { ...update, surfaceId: 'other' } },
    ]),
  ]);
  expect(text()).toBe('A2UI v1.0booked已增量同步界面状态 · trip, other');
  show([form, '{"version":"1.0","deleteSurface":{"surfaceId":"trip"}}']);
  expect(text()).toBe('已增量同步界面状态 · trip');
});

test('tools that choose the same id as others show their own surface, and change no other', async () => {
  const form = (name: string) =>
    created(column({ id: 'name', component: 'TextField', label: name, value: at('/name') }), { name });
  const update = { version: '1.0', updateDataModel: { surfaceId: 'trip', path: '/name', value: 'changed' } };
  const { show, page } = draw();
  const values = () => Array.from(page.querySelectorAll('input'), ({ value }) => value);
  const blocks = [form('flight'), form('hotel'), form('agent'), JSON.stringify(update)];
  show(blocks.slice(0, 2), false, ['flights', 'hotels']);
  expect(values()).toEqual(['flight', 'hotel']);
  show(blocks, false, ['flights', 'hotels', undefined, 'hotels']);
  expect(values()).toEqual(['flight', 'changed', 'agent']);
});

test('a button that sends takes no press where nobody hears it, such as in a previewed file', () => {
  const button = (id: string, action: object) => ({ id, component: 'Button', label: id, action });
  const source = created(
    column(
      button('Send', { event: { name: 'sign', userMessage: 'Send' } }),
      button('Visit', { functionCall: { '@call': 'openUrl', args: { url: 'https://a.example' } } }),
      { id: 'about', component: 'Modal', trigger: 'More', content: 'Words' },
    ).concat(button('More', { event: { name: 'opened' } })),
  );
  const { page, show } = draw(source);
  const inactive = () =>
    Array.from(page.querySelectorAll('[aria-disabled=true]'), ({ textContent }) => textContent);
  expect(inactive()).toEqual([]);
  show([source], false, [], false);
  expect(inactive()).toEqual(['Send']);
});

test.each([
  ['no JSON', 'hello', 'A2UI 界面无法显示：'],
  ['without a root', created([]), 'A2UI 界面无法显示：Surface "trip" 缺少 root 组件'],
  ['of another version', '{"version":"0.9"}', 'A2UI 界面无法显示：Unsupported A2UI version: 0.9'],
  ['without messages', '[]', ''],
])('a fence %s says so once it is complete', (_, source, notice) => {
  const { show, text } = draw();
  show([source], true);
  expect(text()).toBe('');
  show([source]);
  expect(text()).toMatch(notice);
});

test('an endless surface is rendered up to a limit', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const items = Array.from({ length: 250 }, (_, index) => index);
  const item = { id: 'item', component: 'Text', text: at('.') };
  const list = (id: string, componentId: string): Component => ({
    id,
    component: 'List',
    children: { componentId, path: '/items' },
  });
  const { count, show, text } = draw(created([list('root', 'item'), item], { items }));
  /** The items of a template are drawn in pieces. */
  const drawAll = () => {
    while (vi.getTimerCount() > 0) act(() => void vi.runOnlyPendingTimers());
  };
  drawAll();
  expect(count('[dir=auto]')).toBe(1 + 200);
  const few = items.slice(0, 20);
  show([created([list('root', 'inner'), list('inner', 'item'), item], { items: few }, 'nested')]);
  drawAll();
  expect(count('[dir=auto]')).toBe(1 + 20 * 20);
  const twice = Array.from({ length: 40 }, (_, index): Component => {
    const next = `n${index + 1}`;
    return { id: index ? `n${index}` : 'root', component: 'Column', children: [next, next] };
  });
  show([created(twice, {}, 'doubling')]);
  expect(text()).toContain('too many components');
  show([
    created([
      { id: 'root', component: 'Row', children: ['a', 'root'] },
      { ...item, id: 'a', text: 'once' },
    ]),
  ]);
  expect(text()).toBe('A2UI v1.0once');
});

test('controls write to the path to which their value is bound', async () => {
  const choices = (id: string, more: object): Component => ({
    id,
    component: 'ChoicePicker',
    label: id,
    value: at(`/${id}`),
    options: ['red', { label: 'Blue', value: 'blue' }],
    ...more,
  });
  const { press, data } = draw(
    created(
      column(
        choices('one', {}),
        choices('many', { variant: 'multipleSelection', options: ['x', 'y'] }),
        choices('fixed', { value: 'u', options: ['u', 'v'] }),
        { id: 'size', component: 'Stepper', label: 'Size', step: 0.1, max: 0.3, value: at('/size') },
        { id: 'on', component: 'CheckBox', label: 'On', value: at('/on') },
      ),
      { one: ['red'], many: 'x', size: 0.2 },
    ),
  );
  await press('Blue');
  await press('y');
  await press('x');
  await press('v');
  await press('increase');
  await press('increase');
  await press('On');
  expect(data()).toEqual({ one: ['blue'], many: ['y', 'x'], size: 0.3, on: true });
});

test('pictures and links lead only to secure addresses', async () => {
  const { count, press, onOpenUrl } = draw(
    created(
      column(
        { id: 'a', component: 'Image', url: 'http://example.com/a.png' },
        { id: 'b', component: 'Image', url: 'data:image/png;base64,AA==', description: 'A dot' },
        { id: 'c', component: 'Video', url: 'https://example.com/film' },
        { id: 'd', component: 'AudioPlayer', url: 'javascript:alert(1)', description: 'Song' },
      ),
    ),
  );
  expect(count('[role=img]')).toBe(1);
  await press('媒体视频');
  expect(count('[role=link]')).toBe(1);
  expect(onOpenUrl).toHaveBeenCalledExactlyOnceWith('https://example.com/film');
});

test('a button opens its dialog, and one in the dialog sends and closes it', async () => {
  const { press, onSend } = draw(
    created([
      { id: 'root', component: 'Modal', title: 'About', trigger: 'more', content: 'words' },
      { id: 'more', component: 'Button', label: 'More' },
      { id: 'words', component: 'Button', label: 'Send it', action: { event: { userMessage: 'Sent.' } } },
    ]),
  );
  const dialog = () => document.querySelector('[role=dialog]')?.textContent;
  await press('More');
  expect(dialog()).toContain('Send it');
  await press('Send it');
  expect(onSend.mock.calls).toEqual([['Sent.']]);
  await vi.waitFor(() => expect(dialog()).toBeUndefined());
});

test('numbers are formatted as in the workbench', async () => {
  const rows = Array.from({ length: 500 }, (_, index) => [index, `row ${index}`]);
  const { text, press } = draw(
    created(
      column(
        { id: 'm', component: 'Metric', label: 'Sum', value: 1, delta: -3.5, deltaLabel: 'today' },
        { id: 'p', component: 'Progress', label: 'Done', value: 250, max: 0 },
        { id: 'k', component: 'KeyValue', items: { beds: 3 } },
        { id: 'i', component: 'Conditional', condition: 'false', child: 'yes', elseChild: 'm' },
        { id: 't', component: 'DataTable', columns: ['No', 'Name'], rows: at('/rows') },
        { id: 'other', component: 'Chart', '@catalogId': BASIC_CATALOG_ID, title: 'not here' },
      ).concat({ id: 'yes', component: 'Badge', label: 'shown' }),
      { rows },
    ),
  );
  expect(text()).toMatch(/^A2UI v1.0Sum1▼ 3.5 {2}todayDone100%beds3shownNoName0row 0/);
  expect(text()).not.toContain('not here');
  await press('No');
  await press('No ↑');
  expect(text()).toContain('No ↓Name299row 299');
});
