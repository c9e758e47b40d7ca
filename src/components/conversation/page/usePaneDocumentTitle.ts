import { useEffect } from 'react';

/** Names the tab of the browser pane that a conversation is shown in. */
export function usePaneDocumentTitle(title: string | null): void {
  useEffect(() => {
    if (title !== null && typeof document !== 'undefined') document.title = title;
  }, [title]);
}
