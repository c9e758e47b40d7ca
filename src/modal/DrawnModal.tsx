import { ContentFailureContext } from '@/components/ui/onDemand';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { CustomModal } from './CustomModal';
import { Modal, type ModalConfig } from './modalManager';
import { WebAlertModal } from './WebAlertModal';
import { WebPromptModal } from './WebPromptModal';

/** One entry of the dialog stack on screen. */
export function DrawnModal({ config, onClose }: { config: ModalConfig; onClose: () => void }) {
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
    case 'custom': {
      const onFailure = (error: unknown) => {
        onClose();
        Modal.alert(t('common.error'), errorText(error));
      };
      return (
        <ContentFailureContext value={{ content: config.component, onFailure }}>
          <CustomModal config={config} onClose={onClose} />
        </ContentFailureContext>
      );
    }
  }
}
