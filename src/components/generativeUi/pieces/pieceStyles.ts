/** The styles that all formats of agent-made interface share. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export const pieceStyles = StyleSheet.create((theme) => ({
  /** The frame around the whole interface. */
  panel: {
    alignSelf: 'stretch',
    minWidth: 0,
    gap: ui.space[3],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    // The colour of dividers is invisible on the panel.
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.chat.panel,
  },
  /** A box within the panel. */
  inset: {
    flexGrow: 1,
    minWidth: 0,
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.chat.panelLow,
  },
  /** A line with a label on the left and its content on the right. */
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[3],
    minWidth: 0,
  },
  body: { ...ui.type.bodySmall, flexShrink: 1, minWidth: 0, color: theme.colors.text },
  /** The title of a card, a notice or a chart. */
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  strong: { ...ui.type.bodySmall, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  quiet: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.textSecondary },
  caption: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
  figures: { fontVariant: ['tabular-nums'] },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    minHeight: 36,
    maxWidth: '100%',
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.surface,
  },
  primaryButton: { borderColor: 'transparent', backgroundColor: theme.colors.accent.base },
  buttonLabel: {
    ...ui.type.label,
    ...semiBoldText(),
    flexShrink: 1,
    minWidth: 0,
    textAlign: 'center',
    color: theme.colors.text,
  },
}));
