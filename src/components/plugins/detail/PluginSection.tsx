/** The shared parts of the sections in a plugin's details. */
import { StyleSheet } from 'react-native-unistyles';
import { FailureText, StatusText } from '@/components/ui/StatusText';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** The result of the last action in a section. Screen readers announce it. */
export function SectionResult({ isDone, text, testID }: { isDone: boolean; text: string; testID: string }) {
  return isDone ? (
    <StatusText tone="good" numberOfLines={0} testID={testID}>
      {text}
    </StatusText>
  ) : (
    <FailureText testID={testID}>{text}</FailureText>
  );
}

export const pluginSectionStyles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[3] },
  strong: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
  },
  start: { justifyContent: 'flex-start' },
  divider: { height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.divider },
}));
