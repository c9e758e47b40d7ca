/** The looks that the requests of agents, their pager and the lists of what waits have in common. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export const dockStyles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[3] },
  /** The frame around one request of an agent. */
  frame: {
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    // The divider's colour would be invisible on the panel.
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.chat.panel,
  },
  /** In place of the frame, for a request that lies flush in an existing surface. */
  embedded: {
    paddingVertical: ui.space[3],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.overlay.glassBorder,
  },
  titleRow: { flexDirection: 'row', gap: ui.space[3] },
  words: { flex: 1, minWidth: 0, justifyContent: 'center', gap: ui.space[1] },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  icon: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceRipple,
  },
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, minWidth: 0, color: theme.colors.text },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  sourceLead: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.text },
  summary: {
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  detailRow: { flexDirection: 'row', gap: ui.space[3] },
  // The column takes 58 points. "Command" in a wide font needs more, and may reach into the gap beside the column.
  detailLabel: { ...ui.type.caption, width: 64, marginRight: -6, color: theme.colors.textSecondary },
  detailValue: { ...ui.type.caption, color: theme.colors.text },
  monospace: Typography.mono(),
}));
