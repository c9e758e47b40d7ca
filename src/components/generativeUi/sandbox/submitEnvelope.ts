/** What a page asks to send, and the message that the agent then gets. */

/** Where an answer came from. */
export type SubmitSource =
  | { kind: 'widget'; widgetId: string; messageId?: string; sessionId?: string }
  | { kind: 'file'; path: string; sessionId?: string };

/** What a page wants said: plain words, or an action with its data. */
export type BridgeRequest =
  | { kind: 'send'; text: string }
  | { kind: 'submit'; action: string; data: Record<string, unknown>; label?: string };

export function formatBridgeMessage(request: BridgeRequest, _source: SubmitSource): string {
  return request.kind === 'send' ? request.text : request.action;
}
