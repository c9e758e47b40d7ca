import type { Dispatch, SetStateAction } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField, TextField, type TextFieldProps } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Surface } from '@/components/ui/Surface';
import { expectsKeys } from '@/hooks/useFocusVisible';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { McpServerFields } from './mcpServerForm';

/** This name is the same in every language. */
export const HTTP_TRANSPORT_NAME = 'Streamable HTTP';

type TextName = Exclude<keyof McpServerFields, 'transport' | 'protocol'>;

export function McpServerFormCard({
  fields,
  onChange,
  saving,
  onSave,
  onCancel,
}: {
  fields: McpServerFields;
  onChange: Dispatch<SetStateAction<McpServerFields>>;
  saving: boolean;
  onSave: () => void;
  onCancel: () => void;
}) {
  const change = (changed: Partial<McpServerFields>) => onChange((current) => ({ ...current, ...changed }));
  const pill = (label: string, changed: Partial<Pick<McpServerFields, 'transport' | 'protocol'>>) => (
    <ChoicePill
      label={label}
      selected={changed.transport === fields.transport || changed.protocol === fields.protocol}
      onPress={() => change(changed)}
    />
  );
  const text = (name: TextName, label: string, placeholder: string, more?: TextFieldProps) => (
    <FormField label={label}>
      <TextField
        value={fields[name]}
        onChangeText={(value) => change({ [name]: value })}
        placeholder={placeholder}
        // The form is cleared once the server is saved, which would discard anything typed meanwhile.
        editable={!saving}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        autoComplete="off"
        testID={`mcp-${name}`}
        {...more}
      />
    </FormField>
  );

  return (
    <Surface tone="muted" border style={styles.card} testID="mcp-form">
      <FormField label={t('mcp.transportType')}>
        <View style={styles.pills}>
          {pill(t('mcp.stdio'), { transport: 'stdio' })}
          {pill(HTTP_TRANSPORT_NAME, { transport: 'streamable_http' })}
        </View>
      </FormField>
      <FormField label={t('i18nSettings.mcpLifecycle')}>
        <View style={styles.pills}>
          {pill(t('i18nSettings.mcpLegacy'), { protocol: 'legacy' })}
          {pill(t('i18nSettings.mcpAuto'), { protocol: 'auto_2026_07_28' })}
        </View>
      </FormField>
      <FormSubmit value={onSave}>
        {text('name', t('mcp.serverName'), t('i18nSettings.mcpName'), {
          autoCapitalize: 'sentences',
          autoFocus: expectsKeys(),
        })}
        {fields.transport === 'stdio' ? (
          <>
            {text('command', t('mcp.command'), t('mcp.commandPlaceholder'))}
            {text('args', t('mcp.args'), t('mcp.argsPlaceholder'))}
            {text('env', t('mcp.envVars'), t('i18nSettings.mcpEnv'), { multiline: true })}
          </>
        ) : (
          <>
            {text('url', t('mcp.url'), t('mcp.urlPlaceholder'), { inputMode: 'url' })}
            {text('headers', t('mcp.headers'), t('i18nSettings.mcpHeaders'), { multiline: true })}
          </>
        )}
      </FormSubmit>
      <View style={styles.buttons}>
        <Button
          label={t('common.cancel')}
          variant="secondary"
          size="compact"
          onPress={onCancel}
          testID="mcp-cancel"
        />
        <Button label={t('common.save')} size="compact" loading={saving} onPress={onSave} testID="mcp-save" />
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create({
  card: { gap: ui.space[4], marginBottom: ui.space[3] },
  pills: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[2], rowGap: ui.space[3] },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
});
