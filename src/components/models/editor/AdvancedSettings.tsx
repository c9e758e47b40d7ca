/** Settings that most users leave to the provider's preset: endpoints, formats and the model's capabilities. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ProfileField } from '../ProfileField';
import { ApiFormatPills } from './ApiFormatPills';
import { CompactionThresholdField } from './CompactionThresholdField';
import { EndpointEditor } from './EndpointEditor';
import {
  changeChatEndpoint,
  changeDraft,
  chooseApiFormat,
  chooseGatewayCatalog,
  compactionInForce,
  dialectInForce,
  keepsKey,
  type ProfileEditorState,
  typeModelsUrl,
} from './profileDraft';
import type { ProfileEditor } from './useProfileEditor';

const KEY_EXAMPLE = 'sk-…';
const MODELS_URL_EXAMPLE = 'https://gateway.example.com/v1/models';

/** Returns a text that says whether an empty field keeps the machine's current key. */
export function keyPlaceholder(state: ProfileEditorState, side: 'chat' | 'compress'): string {
  return keepsKey(state, side) ? t('profiles.keepExistingKey') : KEY_EXAMPLE;
}

export function AdvancedSettings({
  editor: { state, edit },
}: {
  editor: Pick<ProfileEditor, 'state' | 'edit'>;
}) {
  const { draft } = state;
  return (
    <View style={styles.section}>
      <View style={styles.withHint}>
        <ProfileField
          label={t('settingsSweep.modelsUrl')}
          value={state.modelsUrl}
          onChangeText={(url) => edit((current) => typeModelsUrl(current, url))}
          placeholder={MODELS_URL_EXAMPLE}
          keyboardType="url"
          testID="profile-models-url"
        />
        <Text style={styles.hint}>{t('settingsSweep.discoveryOnly')}</Text>
      </View>
      <CheckboxRow
        icon="albums-outline"
        label={t('settingsSweep.gatewayCatalog')}
        hint={t('settingsSweep.gatewayCatalogHint')}
        checked={dialectInForce(state) === 'new-api'}
        onChange={(isGateway) => edit((current) => chooseGatewayCatalog(current, isGateway))}
        testID="profile-catalog-dialect-new-api"
      />
      <Heading>{t('profiles.chatModel')}</Heading>
      <EndpointEditor
        endpoint={draft.chat}
        onChange={(chat) => edit((current) => changeChatEndpoint(current, chat))}
        apiKeyPlaceholder={keyPlaceholder(state, 'chat')}
        showContextWindowTokens
        testID="profile-chat"
      />
      <CompactionThresholdField
        draft={state.compactionText}
        inForce={compactionInForce(state)}
        onChange={(compactionText) => edit((current) => ({ ...current, compactionText }))}
        windowTokens={draft.chat.context_window_tokens}
      />
      <Heading>{t('settingsSweep.legacyCompressEndpoint')}</Heading>
      <EndpointEditor
        endpoint={draft.compress}
        onChange={(compress) => edit((current) => changeDraft(current, { compress }))}
        apiKeyPlaceholder={keyPlaceholder(state, 'compress')}
        testID="profile-compress"
      />
      <Heading>{t('settingsSweep.capabilities')}</Heading>
      <View>
        <CheckboxRow
          icon="image-outline"
          label={t('settingsSweep.visionInput')}
          checked={draft.supports_vision}
          onChange={(supports_vision) => edit((current) => changeDraft(current, { supports_vision }))}
          testID="profile-supports-vision"
        />
        <CheckboxRow
          icon="desktop-outline"
          label={t('settingsSweep.computerUse')}
          checked={draft.supports_computer_use}
          onChange={(supports_computer_use) =>
            edit((current) => changeDraft(current, { supports_computer_use }))
          }
          testID="profile-supports-computer-use"
        />
      </View>
      <ApiFormatPills
        value={draft.api_format}
        onChange={(format) => edit((current) => chooseApiFormat(current, format))}
        testID="profile-api-format"
      />
    </View>
  );
}

function Heading({ children }: { children: string }) {
  return <SectionHeading title={children} inset="none" style={styles.heading} />;
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: ui.space[4] },
  withHint: { gap: ui.space[1] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  heading: { paddingTop: ui.space[2], paddingBottom: 0 },
}));
