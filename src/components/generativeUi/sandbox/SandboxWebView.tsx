/**
 * A page of HTML that can access neither the network nor the app. It can only send texts to its owner. This is the
 * browser's version; the one for phones has the same contract.
 */
import { type CSSProperties, type Ref, useImperativeHandle, useRef } from 'react';
import { type StopReason, useFramedPage } from '@/platform/useFramedPage';
import { parseJson } from '@/utils/json';
import { webGestureOnFrame } from './frameMessages';
import { IFRAME_SANDBOX, walledDocument } from './pageWalls';
import { type PageGesture, usePageLife } from './usePageLife';

export type SandboxWebViewHandle = {
  /** Posts a text to the page, which receives it as the data of a message event. */
  post(text: string): void;
};

export type SandboxWebViewProps = {
  ref?: Ref<SandboxWebViewHandle>;
  /** The whole document, without the policy, which the view adds. A new text reloads the page. */
  document: string;
  /** Receives only messages from this page: the value of a JSON text, and any other text as it is. */
  onMessage?: (message: unknown) => void;
  /** Called when the user presses in the page or uses a key there. */
  onGesture?: (gesture: PageGesture) => void;
  /** Called when the page starts, also after it has reloaded itself. */
  onStart?: () => void;
  /** Called when the page has navigated to another address. Nothing loads there, and the view stays empty. */
  onLeave?: () => void;
  /** The page was removed from the view. On phones, a page also overloads the app by crashing again and again. */
  onStop?: (reason: StopReason) => void;
  /** False hides the content that doesn't fit. Later changes apply to the next document. */
  scrolls?: boolean;
  /** Allows the page to start workers with its own script. */
  workers?: boolean;
  /** The name of the page for screen readers. */
  title?: string;
  testID?: string;
};

const FILL: CSSProperties = { display: 'block', border: 0, width: '100%', height: '100%' };

export function SandboxWebView({
  ref,
  document,
  onMessage,
  onGesture,
  onStart,
  onLeave,
  onStop,
  scrolls = true,
  workers,
  title,
  testID,
}: SandboxWebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const { ended, handleWord } = usePageLife({ onStart, onLeave, onGesture });
  useImperativeHandle(
    ref,
    () => ({
      post: (text) => frame.current?.contentWindow?.postMessage(text, '*'),
    }),
    [],
  );

  const { key, isStopped } = useFramedPage(frame, {
    onMessage: ({ data }) => onMessage?.(parseJson(data) ?? data),
    // A key counts only where the focus still is: it may have been meant for the app.
    onWord: (word) => (word !== 'key' || webGestureOnFrame(frame.current)) && handleWord(word),
    onStop,
  });
  if (isStopped) return null;

  return (
    <iframe
      // A new frame for each document: another document in the same frame would add an entry to the browser's history.
      key={document}
      ref={frame}
      srcDoc={walledDocument(document, key, workers)}
      sandbox={IFRAME_SANDBOX}
      referrerPolicy="no-referrer"
      scrolling={scrolls ? 'auto' : 'no'}
      title={title}
      data-testid={testID}
      // Hidden once the page has ended, so that the browser's own page about a refused address never shows.
      style={{ ...FILL, visibility: ended ? 'hidden' : 'visible' }}
    />
  );
}
