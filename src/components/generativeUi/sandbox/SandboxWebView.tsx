/**
 * A page of HTML that reaches neither the network nor the app: it can only pass texts to its owner. This form is the
 * browser's; phones have their own with the same contract.
 */
import type { Ref } from 'react';

export type SandboxWebViewHandle = {
  /** Posts a text to the page, which gets it as the data of a window's message event. */
  post(text: string): void;
};

export type SandboxWebViewProps = {
  ref?: Ref<SandboxWebViewHandle>;
  /** The whole document. A new text loads the page anew. */
  document: string;
  /** Only what this very page posts. */
  onMessage?: (text: string) => void;
  /** The user touched the page or worked in it. */
  onGesture?: () => void;
  scrolls?: boolean;
  /** What a screen reader calls the page. */
  title?: string;
  testID?: string;
};

export function SandboxWebView(_: SandboxWebViewProps) {
  return null;
}
