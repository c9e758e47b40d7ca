/** Asks for the link that a computer shows. It stays open until the link was approved. */
import { useState } from 'react';
import { withAccount } from '@/components/signIn/accountInWords';
import { TextField } from '@/components/ui/FormField';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { PRODUCT_NAME } from '@/config/branding';
import { useAction } from '@/hooks/useAction';
import { useDialogFocus } from '@/hooks/useDialogFocus';
import { DialogContent } from '@/modal/DialogContent';
import { t } from '@/text';

/** This example is the same in every language. */
const LINK_EXAMPLE = 'pellu://terminal?…';

type LinkForm = {
  /** Says itself what is wrong with a link, and closes the dialog after a right one. */
  approve: (link: string) => Promise<void>;
  onClose: () => void;
};

export function LinkDialog({ visible, ...form }: LinkForm & { visible: boolean }) {
  return (
    <AppModal
      visible={visible}
      variant="center"
      dismissOnBackdrop={false}
      avoidKeyboard
      initialFocus={0}
      onClose={form.onClose}
    >
      <Form {...form} />
    </AppModal>
  );
}

function Form({ approve, onClose }: LinkForm) {
  const [link, setLink] = useState('');
  const field = useDialogFocus();
  const { run, busy } = useAction();
  const submit = () => void (link.trim() && run(() => approve(link.trim())));
  return (
    <>
      <AppModalHeader title={t('i18nSession.connectComputer')} />
      <DialogContent message={withAccount(t('i18nSession.connectComputerSteps', { product: PRODUCT_NAME }))}>
        <TextField
          ref={field}
          accessibilityLabel={t('i18nSession.connectComputer')}
          value={link}
          onChangeText={setLink}
          onSubmitEditing={submit}
          placeholder={LINK_EXAMPLE}
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="done"
        />
      </DialogContent>
      <AppModalFooter>
        <ModalCancelButton busy={busy} onPress={onClose} />
        <ModalButton
          label={t('settings.addDevice')}
          loading={busy}
          disabled={!link.trim()}
          onPress={submit}
        />
      </AppModalFooter>
    </>
  );
}
