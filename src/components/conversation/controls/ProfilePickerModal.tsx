/** Lets the user choose the model of a conversation. If there are no models yet, it links to where they are added. */
import { router } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ModelPickerCard } from '@/components/models/ModelPickerCard';
import { LlmProfileList } from '@/components/models/profileList/LlmProfileList';
import { CONTINUE_WITH_CHATGPT } from '@/components/models/SubscriptionOAuthWebViewModal';
import { useModelPicker } from '@/components/models/useModelPicker';
import { useSubscriptionSignIn } from '@/components/models/useSubscriptionSignIn';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { ownModelsAllowed } from '@/config/editionFeatures';
import { managedModelsVisible } from '@/config/storefrontPolicy';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { signInWithDeclaredSubscription } from '@/sync/hostPlugins/subscriptionOAuth';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { frontendLog } from '@/utils/tauri';

const LOGGED_MODELS = 20;

export function ProfilePickerModal({
  currentModelId,
  machineId,
  description,
  onSelect,
  onClose,
}: {
  currentModelId: string;
  machineId: string | undefined;
  description?: string;
  onSelect: (modelId: string) => void;
  onClose: () => void;
}) {
  const picker = useModelPicker(machineId);
  const { models, defaultModelId } = picker;
  useEffect(() => {
    const ids = models
      .slice(0, LOGGED_MODELS)
      .map(({ id, chat, isProxy }) => ({ id, chatModel: chat.model, isProxy: isProxy === true }));
    const shown = { currentModelId, description: description ?? null, count: models.length, ids };
    frontendLog(`[ProfilePickerModal] ${JSON.stringify(shown)}`);
  }, [currentModelId, description, models]);
  const subscription = useSubscriptionSignIn(machineId, {
    connect: async (id, openPage) => {
      if (!(await signInWithDeclaredSubscription(id, { openPage }))) throw new Error(t('common.error'));
    },
    onConnected: picker.refresh,
  });
  return (
    <ModelPickerCard
      picker={picker}
      title={t('thread.switchModel')}
      description={description}
      texts={{ refresh: t('i18nWobba.refreshModels'), refreshFailed: t('i18nWobba.refreshFailed') }}
      onClose={onClose}
      testID="profile-picker"
    >
      {models.length === 0 ? (
        <NoModels machineId={machineId} subscription={subscription} onClose={onClose} />
      ) : (
        <LlmProfileList
          machineId={machineId ?? null}
          models={models}
          selectedModelId={currentModelId}
          defaultModelId={defaultModelId}
          onModelChange={(modelId) => {
            onClose();
            onSelect(modelId);
          }}
          variant="modal"
          onConnectChatGPT={subscription.signIn}
          connectingChatGPT={subscription.isSigningIn}
        />
      )}
    </ModelPickerCard>
  );
}

function NoModels({
  machineId,
  subscription: { signIn, isSigningIn },
  onClose,
}: {
  machineId: string | undefined;
  subscription: ReturnType<typeof useSubscriptionSignIn>;
  onClose: () => void;
}) {
  const { textSecondary, accent } = useUnistyles().theme.colors;
  const isSignedIn = useIsSignedIn();
  const goTo = (href: string) => {
    onClose();
    router.push(href);
  };
  return (
    <View style={styles.none} testID="profile-picker-empty">
      <Icon name="key-outline" size={28} color={textSecondary} />
      <Text style={styles.title}>{t('i18nWobba.noModels')}</Text>
      {ownModelsAllowed() && (
        <Text style={styles.hint}>
          {managedModelsVisible() ? t('i18nWobba.modelsLoginHint') : t('i18nWobba.modelsKeyHint')}
        </Text>
      )}
      <View style={styles.buttons}>
        {signIn && (
          <Button
            label={CONTINUE_WITH_CHATGPT}
            leading={<Icon name="log-in-outline" size={16} color={accent.on} />}
            size="compact"
            loading={isSigningIn}
            onPress={() => void signIn()}
            testID="profile-picker-connect-chatgpt"
          />
        )}
        {!isSignedIn && managedModelsVisible() && (
          <Button label={t('i18nWobba.loginModels')} size="compact" onPress={() => goTo('/login')} />
        )}
        {ownModelsAllowed() && (
          <Button
            label={t('i18nWobba.configureKey')}
            size="compact"
            variant="secondary"
            onPress={() => goTo(settingsHref('profiles', { machineId }))}
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  none: { alignItems: 'center', gap: ui.space[2], padding: ui.space[4] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.bodySmall, textAlign: 'center', color: theme.colors.textSecondary },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    alignSelf: 'flex-end',
    gap: ui.space[2],
    paddingTop: ui.space[3],
  },
}));
