/** The cards that wait in a conversation, over it. */
import { FilePreviewHostContext, pushPreview } from '@/components/fileCards/previewPush';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { useWindowValue } from '@/hooks/useWindowValue';
import { t } from '@/text';
import { WobbaPendingCards } from './WobbaPendingCards';

/**
 * A window 801 high gives 680.85, which is rounded down to a limit of 680.
 */
const SHEET_HEIGHT_RATIO = 0.85;

type WobbaPendingSheetProps = {
  sessionId: string;
  sourceMachineId: string | null | undefined;
  isOpen: boolean;
  onClose: () => void;
};

/**
 * The parent owns whether the sheet is open: the modal, its header, the cards and the preview host
 * can only ask through onClose. The same session id names the conversation whose cards are listed
 * and the one whose composer quotes them.
 */
export function WobbaPendingSheet({ sessionId, sourceMachineId, isOpen, onClose }: WobbaPendingSheetProps) {
  const maxHeight = useWindowValue((window) => Math.floor(window.height * SHEET_HEIGHT_RATIO));
  // The sheet would lie over the preview of a card's file.
  const previewHost = {
    // Closing is asked for before the preview is pushed, so the preview doesn't open beneath a
    // sheet that stays.
    open: (href: string) => {
      onClose();
      pushPreview(href);
    },
  };
  return (
    <AppModal visible={isOpen} onClose={onClose} avoidKeyboard cardStyle={{ maxHeight }}>
      <AppModalHeader title={t('i18nWobba.pending')} onClose={onClose} />
      <AppModalBody>
        <FilePreviewHostContext value={previewHost}>
          <WobbaPendingCards
            wobbaId={sessionId}
            sourceMachineId={sourceMachineId}
            quoteSessionId={sessionId}
            onLeave={onClose}
          />
        </FilePreviewHostContext>
      </AppModalBody>
    </AppModal>
  );
}
