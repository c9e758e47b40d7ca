/** Adds models with the user's own keys to a machine, or edits an existing one. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { runAction } from '@/hooks/useAction';
import type { LlmProfile } from '@/sync/models/llmProfile';
import { getLlmProviderPresets, isCustomLlmProviderPreset } from '@/sync/models/providerPresets';
import { llmPresetModelName, llmProviderDescription, llmProviderName } from '@/sync/models/providerTexts';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { ProfileField } from '../ProfileField';
import { AdvancedSettings, keyPlaceholder } from './AdvancedSettings';
import { ApiFormatPills } from './ApiFormatPills';
import { DiscoveredModels } from './DiscoveredModels';
import { PresetDropdown } from './PresetDropdown';
import {
  canDiscover,
  changeDraft,
  chooseApiFormat,
  chooseChatModel,
  chooseProvider,
  groupCompressStatus,
  type KeptChoices,
  modelsOnOffer,
  NO_KEPT_CHOICES,
  typeCustomBaseUrl,
  typeKey,
  typeName,
} from './profileDraft';
import { type ProfileEditor, useProfileEditor } from './useProfileEditor';

const GATEWAY_EXAMPLE = 'https://gateway.example.com/v1';

export type ProfileEditorDialogProps = {
  machineId: string;
  /** As listed by the machine. */
  profiles: readonly LlmProfile[];
  /** The profile that the user chose as the machine's default. */
  defaultProfileId?: string;
  /** Null while the dialog is closed. Keep it mounted then, since it remembers a few choices for the next time. */
  target: LlmProfile | 'new' | null;
  /** Called after changes too, so that the caller can load the machine's profiles again. */
  onClose: () => void;
};

export function ProfileEditorDialog({
  target,
  defaultProfileId,
  onClose,
  ...rest
}: ProfileEditorDialogProps) {
  const [kept, keep] = useState(NO_KEPT_CHOICES);
  if (!target) return null;
  const close = (choices: KeptChoices) => {
    keep(choices);
    onClose();
  };
  return (
    <OpenEditor
      {...rest}
      target={target}
      isDefault={target !== 'new' && target.id === defaultProfileId}
      kept={kept}
      onClose={close}
    />
  );
}

function OpenEditor({
  profiles,
  ...opening
}: { profiles: readonly LlmProfile[] } & Parameters<typeof useProfileEditor>[0]) {
  const { colors } = useUnistyles().theme;
  const editor = useProfileEditor(opening);
  const { state, edit, busy, close } = editor;
  const { draft, isEditing, isAdvancedOpen, discovery } = state;
  // If models are ticked, each gets a new profile, which replaces the one that was entered by hand.
  const addsByHand = isEditing || discovery.models.length === 0;

  return (
    <AppModal visible onClose={close} variant="center" width={ui.content.dialogWide} avoidKeyboard>
      <AppModalHeader
        title={t(isEditing ? 'profiles.editProfile' : 'profiles.addProfileTitle')}
        onClose={close}
      />
      <AppModalBody contentContainerStyle={styles.body} testID="profile-editor">
        <FormSubmit value={addsByHand ? editor.save : editor.addTicked}>
          <ProviderFields editor={editor} />
          <DiscoveryControls editor={editor} />
          {isEditing && <ChatModelField editor={editor} />}
          {isEditing && <GroupCompressLine editor={editor} profiles={profiles} />}
          {addsByHand && (
            <ProfileField
              label={t('profiles.profileName')}
              value={draft.name}
              onChangeText={(name) => edit((current) => typeName(current, name))}
              placeholder={t('profiles.enterName')}
              testID="profile-name"
            />
          )}
          <Button
            variant="secondary"
            size="compact"
            label={t(isAdvancedOpen ? 'settingsSweep.collapseAdvanced' : 'settingsSweep.advanced')}
            onPress={() => edit((current) => ({ ...current, isAdvancedOpen: !current.isAdvancedOpen }))}
            style={styles.start}
            testID="profile-advanced-config-toggle"
          />
          {isAdvancedOpen && <AdvancedSettings editor={editor} />}
        </FormSubmit>
      </AppModalBody>
      <AppModalFooter>
        {isEditing && (
          <Button
            iconOnly
            accessibilityLabel={t('common.delete')}
            leading={<Icon name="trash-outline" size={16} color={colors.deleteAction} />}
            variant="ghost"
            size="compact"
            disabled={busy}
            loading={editor.isRemoving}
            onPress={editor.remove}
            style={styles.remove}
            testID="profile-delete"
          />
        )}
        <ModalCancelButton busy={busy} onPress={close} testID="profile-close" />
        {addsByHand && (
          <Button
            size="compact"
            label={t('common.save')}
            disabled={draft.name.trim() === '' || editor.isRemoving}
            loading={busy && !editor.isRemoving}
            onPress={editor.save}
            testID="profile-save"
          />
        )}
      </AppModalFooter>
    </AppModal>
  );
}

function ProviderFields({ editor: { state, edit } }: { editor: ProfileEditor }) {
  const { provider, draft, keyText } = state;
  return (
    <>
      <FormField label={t('settingsSweep.modelBrand')}>
        <PresetDropdown
          title={t('settingsSweep.modelBrand')}
          label={llmProviderName(provider)}
          detail={llmProviderDescription(provider)}
          icon="sparkles-outline"
          options={getLlmProviderPresets().map((preset) => ({
            id: preset.id,
            label: llmProviderName(preset),
            detail: llmProviderDescription(preset),
          }))}
          value={provider.id}
          onChange={(id) => edit((current) => chooseProvider(current, id))}
          testID="profile-brand"
        />
      </FormField>
      {isCustomLlmProviderPreset(provider.id) && (
        <>
          <ProfileField
            label={t('profiles.baseURL')}
            value={draft.chat.base_url}
            onChangeText={(url) => edit((current) => typeCustomBaseUrl(current, url))}
            placeholder={GATEWAY_EXAMPLE}
            keyboardType="url"
            testID="profile-custom-base-url"
          />
          <Text style={styles.hint}>{t('settingsSweep.gatewayHint')}</Text>
          <ApiFormatPills
            value={draft.api_format}
            onChange={(format) => edit((current) => chooseApiFormat(current, format))}
            testID="profile-custom-api-format"
          />
        </>
      )}
      <ProfileField
        label={provider.apiKeyLabel}
        value={keyText}
        onChangeText={(text) => edit((current) => typeKey(current, text))}
        placeholder={keyPlaceholder(state, 'chat')}
        secureTextEntry
        testID="profile-api-key"
      />
      {!!provider.purchaseUrl && (
        <Button
          variant="secondary"
          size="compact"
          label={t('settingsSweep.getKey', { provider: provider.name })}
          onPress={() => void runAction(() => openExternalUrl(provider.purchaseUrl))}
          style={styles.start}
        />
      )}
    </>
  );
}

function DiscoveryControls({
  editor: { state, edit, discover, addTicked, busy },
}: {
  editor: ProfileEditor;
}) {
  const { discovery, compressModelId } = state;
  const { notice, error, models, isRunning } = discovery;
  const problem = notice ? t(`settingsSweep.${notice}`) : error;
  return (
    <>
      {canDiscover(state) && (
        <Button
          variant="secondary"
          label={t('settingsSweep.fetchModels')}
          loading={isRunning}
          onPress={discover}
          testID="profile-fetch-models"
        />
      )}
      {!!problem && (
        <FailureText style={styles.problem} testID="profile-discovery-notice">
          {problem}
        </FailureText>
      )}
      {models.length > 0 && (
        <DiscoveredModels
          discovery={discovery}
          onChange={(change) => edit((current) => ({ ...current, discovery: change(current.discovery) }))}
          compressModelId={compressModelId}
          busy={busy}
          onAdd={addTicked}
        />
      )}
    </>
  );
}

function ChatModelField({ editor: { state, edit } }: { editor: ProfileEditor }) {
  const { provider, chatModelId } = state;
  const models = modelsOnOffer(state);
  const chosen = models.find(({ id }) => id === chatModelId);
  return (
    <FormField label={t('profiles.chatModel')}>
      <PresetDropdown
        compact
        title={t('profiles.chatModel')}
        label={chosen ? llmPresetModelName(provider, chosen) : chatModelId}
        detail={chatModelId}
        icon="chatbubble-ellipses-outline"
        options={models.map((model) => ({
          id: model.id,
          label: llmPresetModelName(provider, model),
          detail: model.id,
        }))}
        value={chatModelId}
        onChange={(id) => edit((current) => chooseChatModel(current, id))}
        testID="profile-chat-model"
      />
    </FormField>
  );
}

function GroupCompressLine({
  editor: { state, edit },
  profiles,
}: {
  editor: ProfileEditor;
  profiles: readonly LlmProfile[];
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const status = groupCompressStatus(state.draft, profiles);
  if (!status) return null;
  return (
    <View style={styles.line} testID="profile-group-compress">
      <Icon name="contract-outline" size={16} color={textSecondary} />
      <Text style={styles.lineText}>{compressText(status.model)}</Text>
      {status.canSet && (
        <Button
          variant="ghost"
          size="compact"
          label={t('modelV4.setGroupCompress')}
          onPress={() => edit((current) => changeDraft(current, { is_compress_model: true }))}
          style={styles.setThis}
          testID="profile-group-compress-set-this"
        />
      )}
    </View>
  );
}

function compressText(model: 'this' | 'none' | { name: string }): string {
  if (model === 'this') return t('settingsSweep.groupCompressIsThis');
  if (model === 'none') return t('settingsSweep.groupCompressNone');
  return t('settingsSweep.groupCompressIsOther', model);
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  start: { alignSelf: 'flex-start' },
  remove: { marginRight: 'auto' },
  problem: { color: theme.colors.ink.warning },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  // If it wraps, this aligns its label with the text above.
  setThis: { marginLeft: ui.space[2] },
  lineText: { ...ui.type.bodySmall, flex: 1, minWidth: 160, color: theme.colors.text },
}));
