import type { SubmitSource } from './submitEnvelope';

export type SandboxedHtmlFrameProps = {
  source: string;
  /** "inline" follows the page's height and gives it the looks of the app; "page" fills its place and scrolls. */
  mode: 'inline' | 'page';
  /** The height at first, in points. */
  height?: number;
  title?: string;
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
  testID?: string;
};

export function SandboxedHtmlFrame(_: SandboxedHtmlFrameProps) {
  return null;
}
