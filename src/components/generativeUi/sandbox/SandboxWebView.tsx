/**
 * A page of HTML that reaches neither the network nor the app: it can only pass texts to its owner. This form is the
 * browser's; phones have their own with the same contract.
 */
import { type CSSProperties, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { useFramedPage } from '@/platform/useFramedPage';
import { randomUUID } from '@/utils/randomUUID';
import { webGestureOnFrame } from './frameMessages';
import { GUARD_WORDS, IFRAME_SANDBOX, walledDocument } from './pageWalls';
import { usePageLife } from './usePageLife';

export type SandboxWebViewHandle = {
  /** Posts a text to the page, which gets it as the data of a window's message event. */
  post(text: string): void;
};

export type SandboxWebViewProps = {
  ref?: Ref<SandboxWebViewHandle>;
  /** The whole document; the view adds the policy. A new text loads the page anew. */
  document: string;
  /** Only what this very page posts. An object comes as its JSON text. */
  onMessage?: (text: string) => void;
  /** The user touched the page or worked in it. */
  onGesture?: () => void;
  /** The page begins, also when it has loaded itself again. */
  onStart?: () => void;
  /** The page has gone to another address. That loads nothing, and the view stays empty. */
  onLeave?: () => void;
  /** The page has kept the app too busy with messages, and was taken out of the view. */
  onFlood?: () => void;
  /** False hides what doesn't fit. Holds for as long as the document is shown. */
  scrolls?: boolean;
  /** The page may start workers of its own script. */
  workers?: boolean;
  /** What a screen reader calls the page. */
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
  onFlood,
  scrolls = true,
  workers,
  title,
  testID,
}: SandboxWebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [key] = useState(randomUUID);
  const { ended, hearWord } = usePageLife({ onStart, onLeave });
  useImperativeHandle(
    ref,
    () => ({
      post: (text) => frame.current?.contentWindow?.postMessage(text, '*'),
    }),
    [],
  );

  const hear = ({ source, data }: MessageEvent) => {
    // The guard is known by the key: a page's last word comes from a window that is no more.
    if (typeof data === 'string' && data.startsWith(key)) {
      const word = data.slice(key.length);
      if (word !== GUARD_WORDS.gesture) return hearWord(word);
      if (webGestureOnFrame(frame.current)) onGesture?.();
      return;
    }
    const text = source && source === frame.current?.contentWindow ? messageText(data) : undefined;
    if (text !== undefined) onMessage?.(text);
  };
  const isTakenDown = useFramedPage(frame, { hear, onFlood });
  if (isTakenDown) return null;

  return (
    <iframe
      // In a frame that stays, another document would be a step that the browser's Back undoes.
      key={document}
      ref={frame}
      srcDoc={walledDocument(document, key, workers)}
      sandbox={IFRAME_SANDBOX}
      referrerPolicy="no-referrer"
      scrolling={scrolls ? 'auto' : 'no'}
      title={title}
      data-testid={testID}
      // Hidden at its end, so that the browser's own page about a refused address never shows.
      style={{ ...FILL, visibility: ended ? 'hidden' : 'visible' }}
    />
  );
}

function messageText(data: unknown): string | undefined {
  if (typeof data === 'string') return data;
  try {
    return JSON.stringify(data);
  } catch {
    // A page may post what JSON can't hold. Nobody could read it.
  }
}
