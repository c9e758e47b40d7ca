/** The fields of a model's endpoint. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ProfileField, type ProfileFieldProps } from '../ProfileField';
import type { Endpoint } from './profileDraft';

const BASE_URL_EXAMPLE = 'https://api.example.com/anthropic/v1';
/** The value that an empty field stands for. */
const MAX_TOKENS_DEFAULT = 4096;

export function EndpointEditor({
  endpoint,
  onChange,
  apiKeyPlaceholder,
  showContextWindowTokens = false,
  testID,
}: {
  endpoint: Endpoint;
  onChange: (endpoint: Endpoint) => void;
  apiKeyPlaceholder: string;
  showContextWindowTokens?: boolean;
  testID: string;
}) {
  const change = (fields: Partial<Endpoint>) => onChange({ ...endpoint, ...fields });
  return (
    <View style={styles.fields}>
      <ProfileField
        label={t('profiles.authTokenGlobalHint')}
        value={endpoint.api_key}
        onChangeText={(api_key) => change({ api_key })}
        placeholder={apiKeyPlaceholder}
        secureTextEntry
        testID={`${testID}-api-key`}
      />
      <ProfileField
        label={t('profiles.baseURL')}
        value={endpoint.base_url}
        onChangeText={(base_url) => change({ base_url })}
        placeholder={BASE_URL_EXAMPLE}
        keyboardType="url"
        testID={`${testID}-base-url`}
      />
      <ProfileField
        label={t('profiles.model')}
        value={endpoint.model}
        onChangeText={(model) => change({ model })}
        placeholder="model-id"
        testID={`${testID}-model`}
      />
      <NumberField
        label={t('profiles.temperature')}
        value={endpoint.temperature}
        read={(text) => Number.parseFloat(text) || 0}
        onChange={(temperature) => change({ temperature })}
        placeholder="0.7"
        testID={`${testID}-temperature`}
      />
      <NumberField
        label={t('profiles.maxTokens')}
        value={endpoint.max_tokens}
        read={(text) => Number.parseInt(text, 10) || MAX_TOKENS_DEFAULT}
        onChange={(max_tokens) => change({ max_tokens })}
        placeholder="8192"
        keyboardType="number-pad"
        testID={`${testID}-max-tokens`}
      />
      {showContextWindowTokens && (
        <NumberField
          label={t('settingsSweep.contextWindow')}
          value={endpoint.context_window_tokens}
          read={(text) => {
            const tokens = Number.parseInt(text, 10);
            return tokens > 0 ? tokens : undefined;
          }}
          onChange={(context_window_tokens) => change({ context_window_tokens })}
          placeholder={t('settingsSweep.contextExample')}
          keyboardType="number-pad"
          testID={`${testID}-context-window`}
        />
      )}
    </View>
  );
}

/** Keeps the text while the user types. As a number, "0." on the way to "0.7" would turn back into "0". */
function NumberField<Value extends number | undefined>({
  value,
  read,
  onChange,
  ...field
}: Omit<ProfileFieldProps, 'value' | 'onChange' | 'onChangeText' | 'onBlur'> & {
  value: Value;
  read: (text: string) => Value;
  onChange: (value: Value) => void;
}) {
  const [typed, setTyped] = useState<string | null>(null);
  const isTyped = typed !== null && read(typed) === value;
  return (
    <ProfileField
      {...field}
      value={isTyped ? typed : String(value ?? '')}
      onChangeText={(text) => {
        setTyped(text);
        onChange(read(text));
      }}
      onBlur={() => setTyped(null)}
    />
  );
}

const styles = StyleSheet.create({ fields: { gap: ui.space[3] } });
