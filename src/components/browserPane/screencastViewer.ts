/** Shows a page from another browser as a live picture on a canvas, and lets the user interact with it. */
import { backoff } from '@/utils/backoff';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { asJsonObject } from '@/utils/json';
import { letterboxRect, type Size } from '@/utils/letterbox';
import { connectDevTools, type DevToolsConnection } from './devToolsConnection';
import { SELECTED_TEXT, VISIBLE_SELECTS } from './pageScripts';
import { forwardInput } from './screencastInput';
import { canvasImageSurface, measureScreencastCanvasViewport } from './screencastSurface';

export type ScreencastViewer = {
  readonly connected: boolean;
  /** Whether pictures are arriving. */
  readonly painting: boolean;
  /** Sets the preferred colour scheme of the page. */
  setDark(isDark: boolean): void;
  stop(): void;
};

type ScreencastViewerOptions = {
  url: string;
  canvas: HTMLCanvasElement;
  readOnly: boolean;
  /** Whether the page gets the size of the canvas. */
  viewportOwned: boolean;
  onStreaming(): void;
  onWindowOpen(url: string): void;
  /** Called when the picture has ended for good. */
  onFailed(error: unknown): void;
};

/** Keeps a script out of the page's reach, and runs it in the page that is already open. */
const OWN_WORLD = { worldName: 'viewer', runImmediately: true };
const JPEG_QUALITY = 85;
/** A page refuses these calls for a moment while it is being replaced. */
const FIT_PAUSES_MS = [100, 400, 1500];

export function startScreencastViewer(options: ScreencastViewerOptions): ScreencastViewer {
  const { url, canvas, readOnly, viewportOwned, onStreaming, onWindowOpen, onFailed } = options;
  const draw = canvasImageSurface(canvas);
  let connection: DevToolsConnection | null = null;
  let isStopped = false;
  let page: Size | null = null;
  let wantsDark = false;
  /** The time at which the newest picture was taken. */
  let newest = 0;
  let isDrawing = false;
  /** The newest picture that arrived while another was being drawn. */
  let waiting: string | null = null;

  const fail = (error: unknown) => {
    if (isStopped) return;
    viewer.stop();
    onFailed(error);
  };
  const send = (method: string, params: Readonly<Record<string, unknown>>) => {
    // The page refuses some input, such as unknown keys. It is ignored, like a key press in a page that hangs.
    connection?.call(method, params).catch(() => {});
  };

  const show = async (picture: string) => {
    waiting = picture;
    if (isDrawing) return;
    isDrawing = true;
    while (waiting && !isStopped) {
      const next: string = waiting;
      waiting = null;
      try {
        await draw(`data:image/jpeg;base64,${next}`);
        if (!isStopped) onStreaming();
      } catch {
        // The picture is broken, but the next one is complete again.
      }
    }
    isDrawing = false;
  };

  const handleEvent = (method: string, params: Readonly<Record<string, unknown>>) => {
    if (isStopped) return;
    if (method === 'Page.screencastFrame') {
      const { deviceWidth, deviceHeight, timestamp } = asJsonObject(params.metadata);
      // The browser encodes several pictures at once, so an older one may arrive last.
      if (!(Number(timestamp) < newest)) {
        newest = Number(timestamp);
        page = { width: Number(deviceWidth), height: Number(deviceHeight) };
        void show(String(params.data));
      }
      send('Page.screencastFrameAck', { sessionId: params.sessionId });
    }
    // As in any browser, only a press may open windows, and only with web addresses, never with local files.
    if (
      method === 'Page.windowOpen' &&
      params.userGesture !== false &&
      /^https?:/i.test(String(params.url))
    ) {
      onWindowOpen(String(params.url));
    }
    if (method === 'Inspector.targetCrashed') fail(new Error('The page crashed'));
  };

  const sendColors = () =>
    send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-color-scheme', value: wantsDark ? 'dark' : 'light' }],
    });

  const fit = async () => {
    const size = measureScreencastCanvasViewport(canvas);
    if (!size || !connection) return;
    const deviceScaleFactor = window.devicePixelRatio || 1;
    if (viewportOwned) sendColors();
    // Sent together, so that the page receives each size completely. A running screencast would keep its old size.
    await Promise.all([
      viewportOwned &&
        connection.call('Emulation.setDeviceMetricsOverride', { ...size, deviceScaleFactor, mobile: false }),
      connection.call('Page.stopScreencast'),
      connection.call('Page.startScreencast', {
        format: 'jpeg',
        quality: JPEG_QUALITY,
        maxWidth: Math.ceil(size.width * deviceScaleFactor),
        maxHeight: Math.ceil(size.height * deviceScaleFactor),
      }),
    ]);
  };

  const placeOf = () => {
    const size = measureScreencastCanvasViewport(canvas);
    const place = size && page && letterboxRect(size, page);
    return page && place && { place, page };
  };
  const copySelection = async () => {
    const answer = await connection
      ?.call('Runtime.evaluate', { expression: SELECTED_TEXT, returnByValue: true })
      .catch(() => null);
    const { value } = asJsonObject(answer?.result);
    if (typeof value === 'string' && value) await copyTextToClipboard(value);
  };
  const stopInput = readOnly ? () => {} : forwardInput(canvas, placeOf, send, copySelection);
  const observer = new ResizeObserver(() => void backoff(fit, () => isStopped, FIT_PAUSES_MS).catch(fail));

  const begin = async () => {
    const opened = await connectDevTools(url, {
      onEvent: handleEvent,
      onClosed: () => fail(new Error('The browser ended the connection')),
    });
    if (isStopped) return opened.close();
    connection = opened;
    await opened.call('Page.enable');
    await opened.call('Inspector.enable');
    // Without it, the user can still choose by the keyboard.
    if (!readOnly) send('Page.addScriptToEvaluateOnNewDocument', { source: VISIBLE_SELECTS, ...OWN_WORLD });
    // Observing starts with an initial report.
    observer.observe(canvas);
  };

  const viewer: ScreencastViewer = {
    get connected() {
      return connection !== null;
    },
    get painting() {
      return page !== null && !isStopped;
    },
    setDark(isDark) {
      wantsDark = isDark;
      if (viewportOwned) sendColors();
    },
    stop() {
      isStopped = true;
      observer.disconnect();
      stopInput();
      connection?.close();
      connection = null;
    },
  };
  begin().catch(fail);
  return viewer;
}
