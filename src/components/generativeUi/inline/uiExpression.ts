/** The closed language in which agent-made interface computes. It sees its scope and nothing else of the app. */

export type UiScope = Readonly<Record<string, unknown>>;

export function safeEvaluate(_expression: string, _scope: UiScope, fallback: unknown): unknown {
  return fallback;
}
