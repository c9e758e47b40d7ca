/**
 * A page that comes from outside, or on phones a website. It may use the network, but reaches neither the app's storage
 * nor its sign-in. This form is the browser's: a sandboxed frame.
 */
import {
  type CSSProperties,
  type Ref,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { parseJson } from '@/utils/json';
import { pageScript } from './pageScript';
import { type StopReason, useFramedPage } from './useFramedPage';

/** A browser neither sees nor refuses what a framed website loads, and most websites refuse to be framed. */
export const SHOWS_WEBSITES: boolean = false;

export type PageWebViewHandle = {
  /** Posts a text to the given page, as a message event of its window. Lost once another address is shown. */
  post(text: string): void;
};

export type PageWebViewProps = {
  ref?: Ref<PageWebViewHandle>;
  /** A changed document reloads the view. An address is shown only where `SHOWS_WEBSITES` is true. */
  source: { html: string } | { url: string };
  /**
   * The given page has called `ReactNativeWebView.postMessage(text)`. Gives the value of a JSON text, and any other as it
   * is. Messages of pages that it leads to, or holds in frames, are ignored.
   */
  onMessage?: (message: unknown) => void;
  /** The given page has started, or started again. Requests from before must not be answered any more. */
  onStart?: () => void;
  /** The page was taken out of the view. On phones, a page also overloads the app by crashing again and again. */
  onStop?: (reason: StopReason) => void;
  /** Called before a website goes to an address, which false prevents. */
  allowLoad?: (url: string) => boolean;
  /** A website has gone to an address, also in ways that can't be refused. */
  onNavigation?: (url: string) => void;
  /** The view has loaded its content: of a website, the page at this address. */
  onLoad?: (url?: string) => void;
  /** Forgets cookies and storage with the view. A framed page never has any. */
  incognito?: boolean;
  /** The name of the page for screen readers. */
  title?: string;
  testID?: string;
};

/** A vendor's sign-in opens in a window of its own, where it has its usual rights. */
const SANDBOX = 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

const FILL: CSSProperties = { display: 'block', border: 0, width: '100%', height: '100%' };

export function PageWebView({ source, ...props }: PageWebViewProps) {
  return 'html' in source ? <PageFrame key={source.html} html={source.html} {...props} /> : null;
}

function PageFrame({
  ref,
  html,
  onMessage,
  onStart,
  onStop,
  onLoad,
  title,
  testID,
}: Omit<PageWebViewProps, 'source'> & { html: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [port, setPort] = useState<MessagePort | null>(null);
  const receive = useEffectEvent((message: unknown) => onMessage?.(message));
  useLayoutEffect(() => {
    if (!port) return;
    port.addEventListener('message', ({ data }) => receive(parseJson(data) ?? data));
    port.start();
    return () => port.close();
  }, [port]);
  useImperativeHandle(ref, () => ({ post: (text) => port?.postMessage(text) }), [port]);

  const { key, isStopped } = useFramedPage(frame, {
    onMessage: ({ data, ports: [offered] }) => {
      if (data !== key || !offered) return;
      port?.close();
      setPort(offered);
      onStart?.();
    },
    onStop,
  });
  if (isStopped) return null;

  return (
    <iframe
      ref={frame}
      srcDoc={framedDocument(html, key)}
      sandbox={SANDBOX}
      referrerPolicy="no-referrer"
      onLoad={() => onLoad?.()}
      title={title}
      data-testid={testID}
      style={FILL}
    />
  );
}

/**
 * The page sends its messages through a port, which closes with its document: whatever the frame shows afterwards has
 * none. Links to websites open beside the app, since the frame would show an error in their place.
 */
function framedDocument(html: string, key: string): string {
  return `<!doctype html><base href="about:srcdoc">${pageScript(
    key,
    `
  const { port1, port2 } = new MessageChannel();
  // By then, the page listens.
  addEventListener('DOMContentLoaded', () => { port1.onmessage = ({ data }) => postMessage(data, '*'); });
  window.ReactNativeWebView = { postMessage: (text) => port1.postMessage(String(text)) };
  app.postMessage(key, '*', [port2]);
  addEventListener('click', ({ target }) => {
    const link = target.closest?.('a[href]');
    if (link && /^https?:$/.test(link.protocol)) link.target = '_blank';
  });`,
  )}${html}`;
}
