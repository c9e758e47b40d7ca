/** What goes on between a sandboxed page and the app for as long as one frame shows it. */
import { createStore } from 'zustand';
import { getCurrentLanguage, type TextKey } from '@/text';
import { type Clock, systemClock } from '@/utils/clock';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { randomUUID } from '@/utils/randomUUID';
import { createBridgeGate, type GateRefusal, isFreshGesture, judgeWithLateGesture } from './bridgeGate';
import { nonceFromUuids, readControlMessage } from './frameMessages';
import { createMcpAppsHostBridge } from './mcpAppsHostBridge';
import { rootStyles, type SandboxTheme } from './sandboxTheme';
import { type BridgeRequest, formatBridgeMessage, type SubmitSource } from './submitEnvelope';

const DEFAULT_HEIGHT = 240;
const MIN_HEIGHT = 80;
const MAX_HEIGHT = 720;

export type FrameInputs = {
  /** "inline" follows the page's height and gives it the looks of the app; "page" fills its place and scrolls. */
  mode: 'inline' | 'page';
  /** The height at first, in points. */
  height?: number;
  submitSource: SubmitSource;
  /** Sends an answer to the agent. Without it, answers can only be copied. */
  deliver?: (text: string) => Promise<unknown>;
  onScriptError?: (message: string) => void;
  allowedTools?: readonly string[];
  /** Which keys of the page's data mirror which places of the host's. */
  dataPaths?: Readonly<Record<string, string>>;
  outerDataModel?: unknown;
  onDataModelChange?: (path: string, value: unknown) => void;
  onOpenUrl?: (url: string) => void;
  onCallTool?: (name: string, args: Record<string, unknown>) => Promise<unknown>;
  toolInput?: unknown;
  toolResult?: unknown;
  theme: SandboxTheme;
};

/** An answer that waits for the user's word, with the message that the agent would get. */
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

/** The other refusals are no matter for the user. */
const REFUSAL_NOTICES: Partial<Record<GateRefusal, NoticeKey>> = {
  'no-gesture': 'inlineUi.rejected.no-gesture',
  'rate-limited': 'inlineUi.rejected.rate-limited',
  'budget-exhausted': 'inlineUi.rejected.budget-exhausted',
  'invalid-payload': 'inlineUi.rejected.invalid-payload',
};

/** The height for a page that wants another one. */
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
  /** Whether the page has told its height since it got this width. */
  let hasOwnHeight = false;
  let width = 0;
  let gestureAt = Number.NEGATIVE_INFINITY;
  /** Whether the page that is shown has got the data it begins with. */
  let isSupplied = false;
  let bridge = openBridge();

  function openBridge() {
    const opened = createMcpAppsHostBridge({
      nonce,
      theme: inputs.theme,
      locale: getCurrentLanguage(),
      allowedTools: inputs.allowedTools,
      dataPaths: inputs.dataPaths,
      // Another page may have begun meanwhile, and counts its requests from 1 as well.
      postToGuest: (message) => bridge === opened && page?.post(JSON.stringify(message)),
      onCallTool: async (name, args) => {
        if (!inputs.onCallTool) throw new Error('Host tool executor unavailable');
        return inputs.onCallTool(name, args);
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
    // Once it has found its height, a page only grows unless the user is at work in it. Otherwise one that keeps
    // resizing itself would make the list jump for ever.
    const mayShrink = !hasOwnHeight || isFreshGesture(gestureAt, clock.now());
    hasOwnHeight = true;
    state.setState((shown) => {
      const height = nextFrameHeight(shown.height, wanted, mayShrink);
      return height === shown.height ? shown : { height };
    });
  }

  function propose(request: BridgeRequest) {
    const text = formatBridgeMessage(request, inputs.submitSource);
    state.setState({ notice: null, pending: { request, text } });
  }

  function refuse(reason: GateRefusal) {
    const notice = REFUSAL_NOTICES[reason];
    // A page may try a hundred times a second, and each change would be drawn.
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

  /** An answer that the page has proposed meanwhile still waits. */
  const settle = (answered: PendingConfirmation) => {
    gate.commit();
    if (state.getState().pending === answered) state.setState({ pending: null });
  };

  return {
    nonce,
    state,

    /** The view that shows the page, as its ref gives it. */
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
      // Before the page has begun, it would miss them, and they would count as sent.
      const hasOtherData = isOtherBridge || next.outerDataModel !== last.outerDataModel;
      if (hasOtherData && hasStarted) pushData();
    },

    /** Also when the page has loaded itself again: it then gets everything anew. */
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

    noteGesture(): void {
      gestureAt = clock.now();
      gate.noteGesture(gestureAt);
      bridge.noteGesture(gestureAt);
    },

    async hear(message: string): Promise<void> {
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

    /** Takes the answer that was on screen, since the page may have put another in its place. */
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

/** What a bridge is bound to. */
function policyOf({ allowedTools, dataPaths, mode }: FrameInputs): string {
  return JSON.stringify([allowedTools, dataPaths, mode]);
}
