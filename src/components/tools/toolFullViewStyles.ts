/** What the sections of a tool's full-screen view look like, whoever draws them. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export const toolFullViewStyles = StyleSheet.create((theme) => ({
  section: { marginBottom: ui.space[6], paddingHorizontal: ui.space[1] },
  sectionFullWidth: { marginBottom: ui.space[6] },
  sectionHeader: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], marginBottom: ui.space[3] },
  sectionTitle: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  toolId: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  errorContainer: {
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.box.error.border,
    backgroundColor: theme.colors.box.error.background,
  },
  errorText: { ...ui.type.bodySmall, color: theme.colors.ink.box.error.text },
  emptyOutputContainer: { alignItems: 'center', gap: ui.space[2], paddingVertical: ui.space[10] },
  emptyOutputText: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  emptyOutputSubtext: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
