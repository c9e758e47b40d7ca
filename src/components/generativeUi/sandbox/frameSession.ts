/** The communication between a sandboxed page and the app while a frame shows it. */
import { createStore } from 'zustand';
import { getCurrentLanguage, type TextKey } from '@/text';
import { type Clock, systemClock } from '@/utils/clock';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { isJsonObject } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';
import { createBridgeGate, type GateRefusal, isFreshGesture, judgeWithLateGesture } from './bridgeGate';
import { nonceFromUuids, readControlMessage } from './frameMessages';
import { createMcpAppsHostBridge } from './mcpAppsHostBridge';
import { rootStyles, type SandboxTheme } from './sandboxTheme';
import { type BridgeRequest, formatBridgeMessage, type SubmitSource } from './submitEnvelope';
import type { PageGesture } from './usePageLife';

const DEFAULT_HEIGHT = 240;
const MIN_HEIGHT = 80;
const MAX_HEIGHT = 720;

/**
 * How long a page keeps its height after a press, unless the pointer moves. What lies below the page would otherwise get the
 * second press of a double click.
 */
const STEADY_MS = 800;

export type FrameInputs = {
  /** "inline" follows the page's height and applies the app's styles. "page" fills the available space and scrolls. */
  mode: 'inline' | 'page';
  /** The initial height, in points. */
  height?: number;
  submitSource: SubmitSource;
  /** Sends an answer to the agent. Without it, answers can only be copied. */
  deliver?: (text: string) => Promise<unknown>;
  onScriptError?: (message: string) => void;
  allowedTools?: readonly string[];
  /** The page's data keys, with the path in the host's data that each mirrors. */
  dataPaths?: Readonly<Record<string, string>>;
  outerDataModel?: unknown;
  onDataModelChange?: (path: string, value: unknown) => void;
  onOpenUrl?: (url: string) => void;
  /** Calls `onStart` once the user has allowed the call. */
  onCallTool?: (name: string, args: Record<string, unknown>, onStart?: () => void) => Promise<unknown>;
  toolInput?: unknown;
  toolResult?: unknown;
  theme: SandboxTheme;
};

/** An answer that waits for the user's confirmation, with the message that the agent would receive. */
export type PendingConfirmation = { request: BridgeRequest; text: string };

export type FrameState = {
  height: number;
  pending: PendingConfirmation | null;
  notice: NoticeKey | null;
  delivering: boolean;
};

type NoticeKey = Extract<
  TextKey,
  'inlineUi.copied' | 'inlineUi.copyFailed' | 'inlineUi.leftPage' | `inlineUi.rejected.${string}`
>;

/** The user doesn't need to know about other refusals. */
const REFUSAL_NOTICES: Partial<Record<GateRefusal, NoticeKey>> = {
  'no-gesture': 'inlineUi.rejected.no-gesture',
  'rate-limited': 'inlineUi.rejected.rate-limited',
  'budget-exhausted': 'inlineUi.rejected.budget-exhausted',
  'invalid-payload': 'inlineUi.rejected.invalid-payload',
};

/** The next height of a frame whose page requests another one. */
export function nextFrameHeight(height: number, wanted: number, mayShrink: boolean): number {
  const next = Math.min(Math.max(Math.ceil(wanted), MIN_HEIGHT), MAX_HEIGHT);
  return mayShrink ? next : Math.max(height, next);
}

type PageView = { post(text: string): void };

export function createFrameSession(first: FrameInputs, clock: Clock = systemClock) {
  const nonce = nonceFromUuids(randomUUID(), randomUUID());
  const gate = createBridgeGate(nonce);
  const state = createStore<FrameState>(() => ({
    height: first.height ?? DEFAULT_HEIGHT,
    pending: null,
    notice: null,
    delivering: false,
  }));
  let page: PageView | null = null;
  let inputs = first;
  let hasStarted = false;
  /** Whether the page has reported its height since the last change of its width. */
  let hasOwnHeight = false;
  let width = 0;
  let gestureAt = Number.NEGATIVE_INFINITY;
  let pressedAt = Number.NEGATIVE_INFINITY;
  let takeHeight = () => {};
  let cancelWait = () => {};
  /** Whether the current page has received its initial data. */
  let isSupplied = false;
  let bridge = openBridge();

  function openBridge() {
    // Another page may have started meanwhile, whose request ids also begin with 1.
    const post = (message: object) => bridge === opened && page?.post(JSON.stringify(message));
    const opened = createMcpAppsHostBridge({
      nonce,
      theme: inputs.theme,
      locale: getCurrentLanguage(),
      allowedTools: inputs.allowedTools,
      dataPaths: inputs.dataPaths,
      postToGuest: post,
      onCallTool: async (name, args, id) => {
        if (!inputs.onCallTool) throw new Error('Host tool executor unavailable');
        post({ __norvoCall: { id, hasStarted: false } });
        return inputs.onCallTool(name, args, () => post({ __norvoCall: { id, hasStarted: true } }));
      },
      onResize: resize,
      onOpenLink: (url) => inputs.onOpenUrl?.(url),
      onQueueUserMessage: (text) => {
        if (gate.takeTurn(clock.now())) return propose({ type: 'send', text });
        refuse('rate-limited');
        throw new Error('At most one message per second');
      },
      onDataModelChange: (path, value) => inputs.onDataModelChange?.(path, value),
    });
    return opened;
  }

  function resize(wanted: number) {
    if (inputs.mode !== 'inline') return;
    // Once a page has reported its height, its frame only grows unless the user is working in it. Otherwise, a page
    // that keeps resizing itself would make the list jump forever.
    const mayShrink = !hasOwnHeight || isFreshGesture(gestureAt, clock.now());
    hasOwnHeight = true;
    takeHeight = () =>
      state.setState((shown) => {
        const height = nextFrameHeight(shown.height, wanted, mayShrink);
        return height === shown.height ? shown : { height };
      });
    takeHeightOnceSteady();
  }

  function takeHeightOnceSteady() {
    cancelWait();
    const waitMs = pressedAt + STEADY_MS - clock.now();
    if (waitMs > 0) cancelWait = clock.after(waitMs, takeHeightOnceSteady);
    else takeHeight();
  }

  function propose(request: BridgeRequest) {
    const text = formatBridgeMessage(request, inputs.submitSource);
    state.setState({ notice: null, pending: { request, text } });
  }

  function refuse(reason: GateRefusal) {
    const notice = REFUSAL_NOTICES[reason];
    // A page may try a hundred times a second, and each change would cause a render.
    if (notice) state.setState((shown) => (shown.notice === notice ? shown : { notice }));
  }

  const pushData = () => {
    if (inputs.dataPaths && inputs.outerDataModel !== undefined)
      bridge.pushOuterDataModel(inputs.outerDataModel);
  };

  const supply = () => {
    if (isSupplied || !bridge.isInitialized()) return;
    isSupplied = true;
    pushData();
    if (inputs.toolInput) bridge.notifyToolInput(inputs.toolInput);
    if (inputs.toolResult !== undefined) bridge.notifyToolResult(inputs.toolResult);
  };

  const restyle = () => page?.post(JSON.stringify({ __norvoStyles: rootStyles(inputs.theme) }));

  /** An answer that the page has proposed meanwhile stays pending. */
  const settle = (answered: PendingConfirmation) => {
    gate.commit();
    if (state.getState().pending === answered) state.setState({ pending: null });
  };

  return {
    nonce,
    state,

    /** Receives the view that shows the page, as a ref callback. */
    connect(view: PageView | null): void {
      page = view;
    },

    update(next: FrameInputs): void {
      const last = inputs;
      inputs = next;
      const isOtherBridge = policyOf(last) !== policyOf(next);
      if (isOtherBridge) bridge = openBridge();
      if (next.theme !== last.theme) restyle();
      if (next.theme.dark !== last.theme.dark) bridge.notifyHostContextChanged(next.theme);
      // Before the page has started, it would miss the data, which would then count as sent.
      const hasOtherData = isOtherBridge || next.outerDataModel !== last.outerDataModel;
      if (hasOtherData && hasStarted) pushData();
    },

    /** Called when the page has started, also after it has reloaded itself. It then receives all data again. */
    noteStart(): void {
      const isFirstTheme = inputs.theme === first.theme;
      hasStarted = true;
      isSupplied = false;
      bridge = openBridge();
      if (!isFirstTheme) restyle();
    },

    noteWidth(next: number): void {
      if (next !== width) hasOwnHeight = false;
      width = next;
    },

    noteLeaving(): void {
      state.setState({ notice: 'inlineUi.leftPage' });
    },

    noteGesture(gesture: PageGesture): void {
      pressedAt = gesture === 'press' ? clock.now() : Number.NEGATIVE_INFINITY;
      takeHeightOnceSteady();
      if (gesture === 'move') return;
      gestureAt = clock.now();
      gate.noteGesture(gestureAt);
      bridge.noteGesture(gestureAt);
    },

    /** Takes a message that was parsed already. Any but an object is ignored. */
    async receive(message: unknown): Promise<void> {
      if (!isJsonObject(message)) return;
      if (await bridge.handleGuestMessage(message, { fromFrame: true, now: clock.now() })) return supply();
      const control = readControlMessage(message, nonce, true);
      if (control?.type === 'resize') return resize(control.height);
      if (control?.type === 'error') return inputs.onScriptError?.(control.message);
      const schedule = (action: () => void, delayMs: number) => void clock.after(delayMs, action);
      judgeWithLateGesture(gate, message, true, clock.now, schedule, (verdict) => {
        if (verdict.ok) propose(verdict.request);
        else refuse(verdict.reason);
      });
    },

    /** Sends the answer that was on screen, since the page may have replaced it meanwhile. */
    async send(shown: PendingConfirmation): Promise<void> {
      const { pending, delivering } = state.getState();
      if (pending !== shown || delivering || !inputs.deliver) return;
      state.setState({ delivering: true });
      try {
        await inputs.deliver(shown.text);
        settle(shown);
      } catch {
        // The answer stays, and can be sent again.
      } finally {
        state.setState({ delivering: false });
      }
    },

    async copy(shown: PendingConfirmation): Promise<void> {
      if (state.getState().pending !== shown) return;
      const outcome = await copyTextToClipboard(shown.text);
      if (outcome === 'copied') settle(shown);
      state.setState({ notice: outcome === 'copied' ? 'inlineUi.copied' : 'inlineUi.copyFailed' });
    },

    cancel(): void {
      state.setState({ pending: null });
    },
  };
}

/** The inputs that require a new bridge when they change. */
function policyOf({ allowedTools, dataPaths, mode }: FrameInputs): string {
  return JSON.stringify([allowedTools, dataPaths, mode]);
}
