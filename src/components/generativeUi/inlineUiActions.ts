import type { InterfaceAuthor } from '@/components/ui/request/askMachineCall';

/** What the interfaces in a text may do. */
export type InlineUiActions = {
  /** Missing where anybody's text may show. Its interfaces are drawn, but call no machine. */
  author?: InterfaceAuthor;
  /** Whose tool it is, if a tool is the author. */
  server?: string;
  /** Sends a text as the user's reply. Missing if nobody can answer. */
  onSend?: (text: string) => void;
  onOpenUrl: (url: string) => void;
  messageId?: string;
  sessionId?: string;
};
