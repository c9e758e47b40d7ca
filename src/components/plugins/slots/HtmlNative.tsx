/** Shows a page of the user's own, which reaches no network and can ask the app for two things. */
import { useRef, useState } from 'react';
import { SandboxWebView, type SandboxWebViewHandle } from '@/components/generativeUi/sandbox/SandboxWebView';
import { TapToRun } from '@/components/generativeUi/sandbox/TapToRun';
import { openConversation } from '@/components/navigation/useOpenConversation';
import type { StopReason } from '@/platform/useFramedPage';
import {
  acceptBridgeMessage,
  makeBridgeNonce,
  resolveUserPageCall,
  type UserPageContext,
} from '@/sync/uiSlots/userPageBridge';
import { buildUserPageDocument } from '@/sync/uiSlots/userPageDocument';

type HtmlNativeProps = {
  html: string;
  context: UserPageContext;
  title?: string;
  onClose?: () => void;
  /** Another screen covers the page, which must not take the user away from it. */
  covered?: boolean;
};

export function HtmlNative({ html, context, title, onClose, covered = false }: HtmlNativeProps) {
  const view = useRef<SandboxWebViewHandle>(null);
  const [nonce] = useState(makeBridgeNonce);
  const [stoppedFor, setStoppedFor] = useState<StopReason | 'leaving' | null>(null);
  if (stoppedFor) return <TapToRun stoppedFor={stoppedFor} onPress={() => setStoppedFor(null)} />;

  const handleMessage = (message: unknown) => {
    const call = acceptBridgeMessage(message, nonce);
    if (!call) return;
    const { reply, openSession } = resolveUserPageCall(call, context);
    view.current?.post(JSON.stringify({ __norvoReply: true, id: call.id, ...reply }));
    if (!openSession || covered) return;
    onClose?.();
    openConversation(openSession);
  };
  return (
    <SandboxWebView
      ref={view}
      document={buildUserPageDocument(html, nonce)}
      onMessage={handleMessage}
      onLeave={() => setStoppedFor('leaving')}
      onStop={setStoppedFor}
      title={title}
      testID="user-page"
    />
  );
}
