import { useEffect } from 'react';
import { FormDialog } from '@/hooks/createFormDrafts';
import { CustomModal } from './CustomModal';
import { Modal, type ModalConfig } from './modalManager';
import { WebAlertModal } from './WebAlertModal';
import { WebPromptModal } from './WebPromptModal';

/** One entry of the dialog stack on screen. */
export function DrawnModal(dialog: { config: ModalConfig; onClose: () => void }) {
  useEffect(ignoreLiftedFinger, []);
  return (
    <FormDialog value={dialog.config.id}>
      <Dialog {...dialog} />
    </FormDialog>
  );
}

function Dialog({ config, onClose }: { config: ModalConfig; onClose: () => void }) {
  switch (config.type) {
    case 'alert':
      return <WebAlertModal config={config} onClose={onClose} />;
    case 'confirm':
      return (
        <WebAlertModal
          config={config}
          onConfirm={(confirmed) => Modal.resolveConfirm(config.id, confirmed)}
          onClose={onClose}
        />
      );
    case 'prompt':
      return (
        <WebPromptModal
          config={config}
          onConfirm={(text) => Modal.resolvePrompt(config.id, text)}
          onClose={onClose}
        />
      );
    case 'custom':
      return <CustomModal config={config} onClose={onClose} />;
  }
}

/**
 * A long press may have opened the dialog. Once the finger is lifted, a browser can take that for a click on what lies
 * under it by then: a button of this dialog.
 */
function ignoreLiftedFinger(): (() => void) | undefined {
  if (typeof document === 'undefined') return undefined;
  const listening = new AbortController();
  const { signal } = listening;
  const preventClick = (event: Event) => event.preventDefault();
  document.addEventListener('touchend', preventClick, { signal, capture: true, passive: false });
  // A new touch shows that the finger has been lifted, or that there was none.
  document.addEventListener('touchstart', () => listening.abort(), { signal, capture: true, passive: true });
  return () => listening.abort();
}
