/** Shows a page that runs in another browser as a live picture on a canvas, and lets the user work in it. */
import { backoff } from '@/utils/backoff';
import { asJsonObject } from '@/utils/json';
import { letterboxRect, type Size } from '@/utils/letterbox';
import { connectDevTools, type DevToolsConnection } from './devToolsConnection';
import { forwardInput } from './screencastInput';
import { canvasImageSurface, measureScreencastCanvasViewport } from './screencastSurface';

export type ScreencastViewer = {
  readonly connected: boolean;
  /** Pictures arrive. */
  readonly painting: boolean;
  /** The colours that the page should choose, if it has several. */
  setDark(isDark: boolean): void;
  stop(): void;
};

type ScreencastViewerOptions = {
  url: string;
  canvas: HTMLCanvasElement;
  readOnly: boolean;
  /** The page is laid out to the size of the canvas. */
  viewportOwned: boolean;
  onStreaming(): void;
  onWindowOpen(url: string): void;
  /** Nothing more comes. */
  onFailed(error: unknown): void;
};

const JPEG_QUALITY = 85;
/** A page refuses for a moment while the next one takes its place. */
const FIT_PAUSES_MS = [100, 400, 1500];

export function startScreencastViewer(options: ScreencastViewerOptions): ScreencastViewer {
  const { url, canvas, readOnly, viewportOwned, onStreaming, onWindowOpen, onFailed } = options;
  const draw = canvasImageSurface(canvas);
  let connection: DevToolsConnection | null = null;
  let isStopped = false;
  let page: Size | null = null;
  let wantsDark = false;
  /** When the newest picture was taken. */
  let newest = 0;
  let isDrawing = false;
  /** The newest picture that came while another was drawn. */
  let waiting: string | null = null;

  const fail = (error: unknown) => {
    if (isStopped) return;
    viewer.stop();
    onFailed(error);
  };
  const send = (method: string, params: Readonly<Record<string, unknown>>) => {
    // What the page refuses, such as a key that it doesn't know, is lost like one pressed in a page that hangs.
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
        // A broken picture; the next one is whole again.
      }
    }
    isDrawing = false;
  };

  const hear = (method: string, params: Readonly<Record<string, unknown>>) => {
    if (isStopped) return;
    if (method === 'Page.screencastFrame') {
      const { deviceWidth, deviceHeight, timestamp } = asJsonObject(params.metadata);
      // The browser encodes several at once, and an older one can be ready last.
      if (!(Number(timestamp) < newest)) {
        newest = Number(timestamp);
        page = { width: Number(deviceWidth), height: Number(deviceHeight) };
        void show(String(params.data));
      }
      send('Page.screencastFrameAck', { sessionId: params.sessionId });
    }
    // As in any browser, only a press opens windows; and none of the addresses that are the user's alone, such as files.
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
    // Sent in one go, so that the page gets each size whole. A screencast that runs would keep its own.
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
  const stopInput = readOnly ? () => {} : forwardInput(canvas, placeOf, send);
  const observer = new ResizeObserver(() => void backoff(fit, () => isStopped, FIT_PAUSES_MS).catch(fail));

  const begin = async () => {
    const opened = await connectDevTools(url, {
      onEvent: hear,
      onClosed: () => fail(new Error('The browser ended the connection')),
    });
    if (isStopped) return opened.close();
    connection = opened;
    await opened.call('Page.enable');
    await opened.call('Inspector.enable');
    // Observing begins with a first report.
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
