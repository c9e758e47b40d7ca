/** Replaces a user's bubble while its text is edited, to be sent again. */
import { useState } from 'react';
import { type TextInputKeyPressEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { GrowingTextInput } from '@/components/ui/GrowingTextInput';
import type { Edit } from '@/sync/submissions/transcriptEdits';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

type UserTextEditorProps = {
  initial: Edit;
  onChange: (edit: Edit) => void;
  onSend: (text: string) => void;
  onCancel: () => void;
};

/** The fields that browsers add to React Native's key event. */
type KeyDetail = { key: string; metaKey?: boolean; ctrlKey?: boolean; isComposing?: boolean };

export function UserTextEditor({ initial, onChange, onSend, onCancel }: UserTextEditorProps) {
  const { theme } = useUnistyles();
  const [draft, setDraft] = useState(initial.text);
  // Browsers would put the caret before the text. After the first change, it is left to the user.
  const [caret, setCaret] = useState<{ start: number } | undefined>({ start: initial.text.length });
  const text = draft.trim();

  const onKeyPress = (event: TextInputKeyPressEvent) => {
    const { key, metaKey, ctrlKey, isComposing }: KeyDetail = event.nativeEvent;
    if (isComposing) return;
    if (key === 'Escape') onCancel();
    else if (key === 'Enter' && (metaKey || ctrlKey) && text) onSend(text);
  };

  return (
    <View style={styles.box} testID="message-editor">
      <GrowingTextInput
        autoFocus={initial.hasFocus}
        value={draft}
        selection={caret}
        onSelectionChange={() => setCaret(undefined)}
        onChangeText={(changed) => {
          setCaret(undefined);
          setDraft(changed);
          onChange({ text: changed, hasFocus: true });
        }}
        onFocus={() => onChange({ text: draft, hasFocus: true })}
        onBlur={() => onChange({ text: draft, hasFocus: false })}
        onKeyPress={onKeyPress}
        accessibilityLabel={t('i18nSession.editMessage')}
        placeholder={t('i18nSession.editMessage')}
        placeholderTextColor={theme.colors.textSecondary}
        style={styles.input}
      />
      <View style={styles.buttons}>
        <Button size="compact" variant="secondary" label={t('common.cancel')} onPress={onCancel} />
        <Button size="compact" label={t('i18nSession.send')} disabled={!text} onPress={() => onSend(text)} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    gap: ui.space[2],
    marginHorizontal: ui.space[4],
    marginBottom: ui.space[3],
    padding: ui.space[2],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.userMessageBackground,
  },
  input: {
    ...ui.type.chat,
    ...Typography.default(),
    minHeight: 60,
    maxHeight: 240,
    paddingHorizontal: ui.space[1],
    paddingVertical: 0,
    textAlignVertical: 'top',
    color: theme.colors.text,
    _web: { outlineStyle: 'none' },
  },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
