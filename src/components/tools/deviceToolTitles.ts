/** Titles and subtitles of the tools that operate a computer, a phone or a browser. */
import { type TextKey, t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { hostOf, inputOf, shorten, type ToolRuleContext, textIn } from './toolRule';

const TYPED_MAX_CHARS = 40;
const ARGUMENT_MAX_CHARS = 48;

const COMPUTER_ACTIONS: ReadonlyMap<string, TextKey> = new Map<string, TextKey>([
  ['screenshot', 'tools.names.screenshot'],
  ['click', 'tools.actions.click'],
  ['double_click', 'tools.actions.doubleClick'],
  ['right_click', 'tools.actions.rightClick'],
  ['type', 'tools.actions.type'],
  ['keypress', 'tools.actions.keyPress'],
  ['scroll', 'tools.actions.scroll'],
  ['drag', 'tools.actions.drag'],
  ['move', 'tools.actions.move'],
  ['cursor_position', 'tools.actions.cursorPosition'],
]);

const BROWSER_COMMANDS: ReadonlyMap<string, TextKey> = new Map<string, TextKey>([
  ['open', 'tools.browser.openPage'],
  ['new-tab', 'tools.browser.newTab'],
  ['tabs', 'tools.browser.listTabs'],
  ['current-tab', 'tools.browser.currentTab'],
  ['status', 'tools.browser.status'],
  ['page-info', 'tools.browser.pageInfo'],
  ['page-observations', 'tools.browser.observations'],
  ['semantic-snapshot', 'tools.browser.semanticSnapshot'],
  ['semantic-inspect', 'tools.browser.inspectNode'],
  ['semantic-compare', 'tools.browser.compareSnapshots'],
  ['semantic-step', 'tools.browser.semanticStep'],
  ['screenshot', 'tools.names.screenshot'],
  ['click', 'tools.actions.click'],
  ['type', 'tools.actions.type'],
  ['fill-input', 'tools.browser.fillInput'],
  ['key', 'tools.actions.keyPress'],
  ['scroll', 'tools.actions.scroll'],
  ['js', 'tools.browser.runJs'],
  ['cdp', 'tools.browser.cdpCommand'],
  ['wait-for-load', 'tools.browser.waitForLoad'],
  ['wait-for-element', 'tools.browser.waitForElement'],
  ['wait-for-network-idle', 'tools.browser.waitForIdle'],
  ['cancel-inflight', 'tools.browser.cancelInflight'],
]);

export function computerUseTitle({ tool }: ToolRuleContext): string {
  return titleFor(inputOf(tool).action, COMPUTER_ACTIONS) ?? t('tools.names.computerUse');
}

export function computerUseSubtitle({ tool }: ToolRuleContext): string | null {
  const { action, coordinate, text } = inputOf(tool);
  switch (action) {
    case 'click':
    case 'double_click':
    case 'right_click':
      return Array.isArray(coordinate) && coordinate.length === 2
        ? point(coordinate[0], coordinate[1])
        : null;
    case 'type': {
      const typed = textIn(text);
      return typed && shorten(typed, TYPED_MAX_CHARS);
    }
    default:
      return null;
  }
}

/** The Chinese texts are the same in every language. */
export function phoneUseTitle({ tool }: ToolRuleContext): string {
  const { action, package: app } = inputOf(tool);
  switch (action) {
    case 'snapshot':
      return t('tools.names.screenshot');
    case 'tap':
      return t('tools.actions.click');
    case 'swipe':
      return t('tools.actions.drag');
    case 'type':
      return t('tools.actions.type');
    case 'key':
      return t('tools.actions.keyPress');
    case 'close':
      return '关闭手机后台屏幕';
    case 'open':
      if (typeof app === 'string') return `打开应用 · ${app}`;
  }
  return '手机后台操作';
}

export function phoneUseSubtitle({ tool }: ToolRuleContext): string | null {
  const input = inputOf(tool);
  switch (input.action) {
    case 'open':
      return textIn(input.package);
    case 'type':
      return textIn(input.text);
    case 'key':
      return textIn(input.key);
    case 'tap':
      return point(input.x, input.y);
    case 'swipe': {
      const [from, to] = [point(input.x, input.y), point(input.end_x, input.end_y)];
      return from && to && `${from} -> ${to}`;
    }
    default:
      return null;
  }
}

export function browserCommandTitle({ tool }: ToolRuleContext): string {
  return titleFor(inputOf(tool).command, BROWSER_COMMANDS) ?? t('tools.names.browser');
}

/** What the command works on: a page, an element, a text. */
export function browserCommandSubtitle({ tool }: ToolRuleContext): string | null {
  const input = inputOf(tool);
  const args = isJsonObject(input.args) ? input.args : {};
  const argument = (name: string) => args[name] ?? input[name];
  const url = textIn(argument('url'));
  if (url) return hostOf(url) ?? shorten(url, ARGUMENT_MAX_CHARS);
  for (const name of ['selector', 'text', 'key', 'expression', 'method']) {
    const value = textIn(argument(name));
    if (value) return shorten(value, ARGUMENT_MAX_CHARS);
  }
  const node = argument('backendNodeId');
  return typeof node === 'number' ? t('tools.nodeReference', { id: node }) : null;
}

/** An unknown action shows under the name that the agent gave it. */
function titleFor(action: unknown, titles: ReadonlyMap<string, TextKey>): string | null {
  const name = textIn(action);
  const key = name && titles.get(name);
  return key ? t(key) : name;
}

function point(x: unknown, y: unknown): string | null {
  const isPlace = (value: unknown) => typeof value === 'number' || typeof value === 'string';
  return isPlace(x) && isPlace(y) ? `(${x}, ${y})` : null;
}
