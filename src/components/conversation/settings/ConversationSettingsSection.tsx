/** The model, the reasoning effort and the permissions of a conversation, and for a persona its own settings. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChoiceRow } from '@/components/models/ChoiceRow';
import { EffortSelector } from '@/components/models/EffortSelector';
import { LlmProfileList } from '@/components/models/profileList/LlmProfileList';
import { useSubscriptionSignIn } from '@/components/models/useSubscriptionSignIn';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadedView } from '@/components/ui/LoadedView';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import {
  permissionModeColor,
  permissionModeIcon,
  permissionModeLabel,
} from '@/sync/session/permissionModeTable';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CardColumn } from '../detail/detailParts';
import { PERMISSIONS } from '../detail/settingsView';
import { ModelQuotaStrip } from './ModelQuotaStrip';
import { useConversationSettings } from './useConversationSettings';
import { WobbaSettingsExtras } from './WobbaSettingsExtras';

export type ConversationSettingsSectionProps = {
  targetSessionId: string;
  machineId: string | undefined;
  wobba: WobbaRecord | null;
  onOpenModelSettings: () => void;
};

export function ConversationSettingsSection({
  targetSessionId,
  machineId,
  wobba,
  onOpenModelSettings,
}: ConversationSettingsSectionProps) {
  const { colors } = useUnistyles().theme;
  const [isListOpen, setListOpen] = useState(false);
  const settings = useConversationSettings(targetSessionId, machineId, wobba);
  const { catalogue, current, model, effortLevels, isBusy } = settings;
  const subscription = useSubscriptionSignIn(machineId, { onConnected: () => catalogue.reload() });
  const isReading = catalogue.loading && !model;
  const name = model?.name || (isReading ? t('i18nWobba.readingLoading') : current.modelId);

  const chooseModel = async (modelId: string) => {
    if (await settings.chooseModel(modelId)) setListOpen(false);
  };

  return (
    <ScreenScroll
      keyboard
      style={styles.page}
      contentContainerStyle={styles.content}
      testID="conversation-settings"
    >
      <ItemGroup title={t('i18nWobba.model')}>
        <Item
          title={name}
          titleLines={1}
          subtitle={model?.chat.model}
          subtitleLines={1}
          subtitleStyle={styles.selectable}
          loading={isBusy('model')}
          expanded={isListOpen}
          onPress={() => setListOpen(!isListOpen)}
          testID="settings-model"
        />
        {machineId && (
          <ModelQuotaStrip key={`${machineId}\n${model?.id}`} machineId={machineId} model={model} />
        )}
      </ItemGroup>
      {isListOpen && (
        <ItemGroup>
          <View style={styles.list}>
            <LoadedView
              load={catalogue}
              isEmpty={({ models }) => models.length === 0}
              empty={<CenteredNotice icon={null} hint={t('i18nWobba.noModels')} />}
            >
              {({ models, defaultModelId }) => (
                <LlmProfileList
                  machineId={machineId ?? null}
                  models={models}
                  selectedModelId={current.modelId}
                  defaultModelId={defaultModelId}
                  onModelChange={(modelId) => void chooseModel(modelId)}
                  onConnectChatGPT={subscription.signIn}
                  connectingChatGPT={subscription.isSigningIn}
                />
              )}
            </LoadedView>
          </View>
        </ItemGroup>
      )}

      {effortLevels.length > 0 && (
        <CardColumn style={[styles.effort, isBusy('effort') && styles.busy]}>
          <EffortSelector
            title={t('i18nWobba.reasoningEffort')}
            variant="card"
            value={current.effort}
            availableLevels={effortLevels}
            // This request also contains the model, and would restore the previous one.
            disabled={isBusy('effort') || isBusy('model')}
            onChange={settings.chooseEffort}
          />
        </CardColumn>
      )}

      <ItemGroup title={t('i18nWobba.permissions')}>
        <View role="radiogroup" style={[styles.list, settings.isChangingPermission && styles.busy]}>
          {PERMISSIONS.map((mode) => (
            <ChoiceRow
              key={mode}
              mark={
                <Icon
                  name={permissionModeIcon(mode)}
                  size={20}
                  color={permissionModeColor(mode, colors.permission) ?? colors.textSecondary}
                />
              }
              title={permissionModeLabel(mode)}
              isChosen={mode === current.permission}
              onPress={() => settings.choosePermission(mode)}
              testID={`settings-permission-${mode}`}
            />
          ))}
        </View>
      </ItemGroup>

      {wobba && machineId && (
        <WobbaSettingsExtras
          wobba={wobba}
          machineId={machineId}
          currentModel={model}
          onOpenModelSettings={onOpenModelSettings}
        />
      )}
    </ScreenScroll>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.groupped.background },
  content: { paddingBottom: ui.space[6] },
  list: { padding: ui.space[1] },
  selectable: { userSelect: 'text' },
  effort: { paddingTop: ui.space[4] },
  busy: { opacity: 0.6 },
}));
