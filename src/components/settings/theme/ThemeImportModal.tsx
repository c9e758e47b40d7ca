/** Imports a theme from a file, the clipboard or typed text, and lists the errors of an invalid one. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { TextField } from '@/components/ui/FormField';
import { touchGap } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { Text } from '@/components/ui/Text';
import { useIsMounted } from '@/hooks/useIsMounted';
import { t } from '@/text';
import { PresentationFailure, type UiFailure, uiFailureText } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import type { ThemeSpec } from '@/theme/themeSpec';
import { Typography } from '@/theme/typography';
import { decodeThemeJson } from './decodeThemeJson';
import { createImageShortener } from './shortenImages';
import { readThemeClipboard, readThemeFile } from './themeTransfer';

type ImportForm = { onClose: () => void; onImport: (spec: ThemeSpec) => void };

const SAMPLE = `{
  "id": "custom:mine",
  "name": "My theme",
  "dark": { "accent": "#6ea8fe" }
}`;

/** Longer than any theme without its pictures. A file that was chosen by mistake would freeze the text field. */
const FIELD_MAX_CHARS = 200_000;

/** A damaged file may have thousands of errors. */
const SHOWN_ERRORS_MAX = 50;

export function ThemeImportModal({ visible, ...form }: ImportForm & { visible: boolean }) {
  return (
    <AppModal
      visible={visible}
      onClose={form.onClose}
      variant="center"
      width={ui.content.dialogWide}
      avoidKeyboard
    >
      <ThemeImportForm {...form} />
    </AppModal>
  );
}

/** Mounted each time the dialog opens. */
function ThemeImportForm({ onClose, onImport }: ImportForm) {
  const { success } = useUnistyles().theme.colors;
  const [images] = useState(createImageShortener);
  const [text, setText] = useState('');
  const isOpen = useIsMounted();
  const [refusal, setRefusal] = useState<{ readonly errors: readonly UiFailure[] } | null>(null);
  const [readName, setReadName] = useState<string | null>(null);
  const [busy, setBusy] = useState(false);

  const errors = refusal?.errors ?? [];

  const forget = () => {
    setRefusal(null);
    setReadName(null);
  };

  const read = async (readText: typeof readThemeFile) => {
    setBusy(true);
    forget();
    const result = await readText();
    if (!isOpen.current) return;
    setBusy(false);
    if (!result.ok) {
      if (result.reason === 'error') setRefusal({ errors: [result.message] });
      return;
    }
    const shown = images.shorten(result.text);
    if (shown.length > FIELD_MAX_CHARS) {
      setRefusal({ errors: [new PresentationFailure('i18nFinal.themeUnknown')] });
      return;
    }
    setText(shown);
    const decoded = decodeThemeJson(result.text);
    if (decoded.ok) setReadName(decoded.spec.name);
    else setRefusal(decoded);
  };

  const confirm = () => {
    const decoded = decodeThemeJson(images.restore(text));
    if (decoded.ok) {
      onImport(decoded.spec);
      onClose();
    } else {
      setRefusal(decoded);
      setReadName(null);
    }
  };

  return (
    <>
      <AppModalHeader
        title={t('i18nSettings.importTheme')}
        subtitle={t('i18nSettings.chooseAThemeFileReadClipboardOrPasteJSON')}
        onClose={onClose}
      />
      <AppModalBody contentContainerStyle={styles.body}>
        <View style={styles.sources}>
          <ModalButton
            label={t('i18nSettings.chooseFile')}
            variant="secondary"
            disabled={busy}
            onPress={() => void read(readThemeFile)}
            testID="theme-import-file"
          />
          <ModalButton
            label={t('i18nSettings.readClipboard')}
            variant="secondary"
            disabled={busy}
            onPress={() => void read(readThemeClipboard)}
            testID="theme-import-clipboard"
          />
        </View>
        <TextField
          multiline
          value={text}
          onChangeText={(next) => {
            setText(images.shorten(next));
            forget();
          }}
          placeholder={SAMPLE}
          accessibilityLabel="JSON"
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          error={errors.length > 0}
          style={styles.text}
          testID="theme-import-text"
        />
        {readName !== null && (
          <View style={styles.read}>
            <Icon name="checkmark-circle" size={18} color={success} />
            <Text numberOfLines={2} style={styles.readText}>
              {t('i18nSettings.themeRead', { name: readName })}
            </Text>
          </View>
        )}
        {errors.length > 0 && (
          <ScrollView
            nestedScrollEnabled
            style={styles.errors}
            contentContainerStyle={styles.errorList}
            testID="theme-import-errors"
          >
            {errors
              .slice(0, SHOWN_ERRORS_MAX)
              .map(uiFailureText)
              .map((error) => (
                <Text key={error} numberOfLines={4} style={styles.error}>
                  {`• ${error}`}
                </Text>
              ))}
          </ScrollView>
        )}
      </AppModalBody>
      <AppModalFooter>
        <ModalCancelButton onPress={onClose} />
        <ModalButton
          label={t('i18nSettings.import')}
          disabled={busy || !text.trim()}
          onPress={confirm}
          testID="theme-import-confirm"
        />
      </AppModalFooter>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[3], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  sources: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[2]) },
  text: { ...ui.type.code, ...Typography.mono(), minHeight: 200, color: theme.colors.text },
  read: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  readText: { ...ui.type.label, flex: 1, color: theme.colors.text },
  errors: {
    maxHeight: 140,
    flexGrow: 0,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.box.error.border,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.box.error.background,
  },
  errorList: { gap: ui.space[1], padding: ui.space[3] },
  error: { ...ui.type.label, color: theme.colors.ink.box.error.text },
}));
