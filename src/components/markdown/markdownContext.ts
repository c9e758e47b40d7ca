/** What a markdown view shares with the spans and cards inside it. */
import { createContext } from 'react';

export type MarkdownViewShared = {
  sessionId?: string;
  /** Handles every press on a link, in place of the usual handler. */
  onDocumentLink?: (url: string) => void;
  /** The paths in the text are on this computer. */
  canUseLocalFilesystem: boolean;
  resolveLocalFilePath?: (path: string) => string;
};

export const MarkdownViewContext = createContext<MarkdownViewShared>({ canUseLocalFilesystem: false });

/** Whether the lines of code wrap, as in a text that the user approves: nobody scrolls to what they don't expect. */
export const WrappedCodeContext = createContext(false);

export type AttachmentGroupEntry = { name: string; fileId?: string; url?: string };

/** The attachments of a message that has several, in their order, so that a preview can page through them. */
export const AttachmentGroupContext = createContext<readonly AttachmentGroupEntry[] | null>(null);
