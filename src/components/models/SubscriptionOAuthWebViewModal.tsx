/**
 * The page on which a vendor asks the user to connect their subscription. It ends by redirecting to an
 * address on this device.
 */
import { useState } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { Surface } from '@/components/ui/Surface';
import { VendorWebsite } from '@/components/ui/VendorWebsite';
import { useWindowValue } from '@/hooks/useWindowValue';
import { Modal } from '@/modal/modalManager';
import { SHOWS_WEBSITES } from '@/platform/PageWebView';
import { isLoopbackCallbackUrl, SignInCancelled } from '@/sync/hostPlugins/subscriptionOAuth';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { openExternalUrl } from '@/utils/openExternalUrl';

/** This text is the same in every language. */
export const CONTINUE_WITH_CHATGPT = 'Continue with ChatGPT';

const WIDTH = 380;
const HEIGHT = 560;
const WINDOW_SHARE = 0.9;

type PageProps = {
  authorizeUrl: string;
  title: string;
  onCallback: (callbackUrl: string) => void;
};

/** Resolves with the address that the vendor's page redirects to. Rejects if the dialog is closed in any other way. */
export function openMobileOAuthWebView(authorizeUrl: string, title = CONTINUE_WITH_CHATGPT): Promise<string> {
  return new Promise((resolve, reject) => {
    const cancel = () => reject(new SignInCancelled());
    const onCallback = (callbackUrl: string) => {
      resolve(callbackUrl);
      Modal.hide(id);
    };
    const props = { authorizeUrl, title, onCallback };
    const id = Modal.show({ component: SubscriptionOAuthWebViewModal, props, onClosed: cancel });
    if (!id) cancel();
  });
}

export function SubscriptionOAuthWebViewModal({ onClose, ...page }: PageProps & { onClose: () => void }) {
  const maxHeight = useWindowValue((window) => window.height) * WINDOW_SHARE;
  return (
    <Surface
      border
      padding={0}
      style={[styles.card, SHOWS_WEBSITES && styles.tall, { maxHeight }]}
      testID="subscription-sign-in"
    >
      <AppModalHeader title={page.title} onClose={onClose} />
      {SHOWS_WEBSITES ? <VendorPage {...page} /> : <PageInBrowser {...page} />}
    </Surface>
  );
}

function VendorPage({ authorizeUrl, title, onCallback }: PageProps) {
  // The redirect may be reported twice: before the page loads, and as a navigation.
  const follow = (url: string) => {
    const isEnd = isLoopbackCallbackUrl(url);
    if (isEnd) onCallback(url);
    return !isEnd;
  };
  return (
    <VendorWebsite
      url={authorizeUrl}
      allowLoad={follow}
      onNavigation={follow}
      title={title}
      testID="subscription-sign-in-page"
    />
  );
}

/** Browsers don't let the app see the address of another website, so the user copies it back. */
function PageInBrowser({ authorizeUrl, onCallback }: PageProps) {
  const { text: textColor } = useUnistyles().theme.colors;
  const [typed, setTyped] = useState('');
  const [isWrong, setWrong] = useState(false);
  const finish = () => {
    if (isLoopbackCallbackUrl(typed)) onCallback(typed.trim());
    else setWrong(true);
  };
  return (
    <>
      <AppModalBody contentContainerStyle={styles.steps}>
        <FormField hint={t('subscriptionSignIn.openHint')}>
          <Button
            label={t('subscriptionSignIn.openPage')}
            leading={<Icon name="open-outline" size={18} color={textColor} />}
            variant="secondary"
            action={() => openExternalUrl(authorizeUrl)}
            testID="subscription-sign-in-open"
          />
        </FormField>
        <FormField
          label={t('subscriptionSignIn.address')}
          hint={t('subscriptionSignIn.addressHint')}
          error={isWrong ? t('subscriptionSignIn.wrongAddress') : undefined}
        >
          <TextField
            value={typed}
            onChangeText={(text) => {
              setTyped(text);
              setWrong(false);
            }}
            onSubmitEditing={finish}
            error={isWrong}
            placeholder="http://localhost…"
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            inputMode="url"
            testID="subscription-sign-in-address"
          />
        </FormField>
      </AppModalBody>
      <AppModalFooter>
        <ModalButton
          label={t('common.continue')}
          disabled={!typed.trim()}
          onPress={finish}
          testID="subscription-sign-in-finish"
        />
      </AppModalFooter>
    </>
  );
}

const styles = StyleSheet.create({
  card: { width: WIDTH, maxWidth: '95%', overflow: 'hidden', borderRadius: ui.radius.dialog },
  tall: { flexShrink: 1, height: HEIGHT },
  steps: { gap: ui.space[5], padding: ui.space[6] },
});
