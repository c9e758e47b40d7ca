import { type ReactNode, useEffect, useState } from 'react';
import { ContextMenuOverlay } from './ContextMenuOverlay';
import { ContextMenu, type ContextMenuOptions } from './contextMenu';

/** Draws the menus that `ContextMenu.open` requests, above its children. */
export function ContextMenuProvider({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState<{ options: ContextMenuOptions; count: number } | null>(null);
  useEffect(() => {
    let count = 0;
    ContextMenu.setFunctions(
      (options) => {
        count += 1;
        setShown({ options, count });
      },
      () => setShown(null),
    );
  }, []);

  return (
    <>
      {children}
      {shown && (
        <ContextMenuOverlay opening={shown.count} options={shown.options} onClose={() => setShown(null)} />
      )}
    </>
  );
}
