/** The looks of the vault's dialogs, and of the pairing code, which one of them shows and another takes. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

export const codeStyle = (fontSize: number) =>
  ({
    ...Typography.mono(),
    fontSize,
    lineHeight: Math.round(fontSize * 1.3),
    letterSpacing: 8,
    textAlign: 'center',
  }) as const;

export const vaultDialogStyles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[5] },
  text: { ...ui.type.body, color: theme.colors.text },
  message: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
