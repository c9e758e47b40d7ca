/** The small pieces that tool cards and the views in them share. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { CHARS_AT_ONCE, TextPieces } from '@/components/ui/TextPieces';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import { parseToolUseError } from './toolUseErrors';
import { useUnfolded } from './useUnfolded';

/** The horizontal padding of an open card's body, which a section of full width takes back. */
export const TOOL_BODY_INSET = ui.space[3];
/** As many lines as fit into the box, so that an ellipsis marks the rest. */
const ERROR_MAX_LINES = 4;
const ERROR_MAX_HEIGHT = 115;
/** More characters than the box can show. */
const ERROR_MAX_CHARS = 2000;

export function ToolError({ message }: { message: string }) {
  const { theme } = useUnistyles();
  const { isToolUseError, errorMessage } = parseToolUseError(message);
  return (
    <View style={styles.error}>
      {isToolUseError && <Icon name="warning" size={16} color={theme.colors.box.warning.text} />}
      <Text numberOfLines={ERROR_MAX_LINES} style={styles.errorText}>
        {(errorMessage || message).slice(0, ERROR_MAX_CHARS)}
      </Text>
    </View>
  );
}

type ToolSectionViewProps = {
  title?: string;
  /** The content reaches the edges of the card. */
  fullWidth?: boolean;
  children?: ReactNode;
};

export function ToolSectionView({ title, fullWidth, children }: ToolSectionViewProps) {
  return (
    <View style={[styles.section, fullWidth && styles.fullWidth]}>
      {!!title && <Text style={styles.sectionTitle}>{title}</Text>}
      {children}
    </View>
  );
}

/** In place of the details that a call lacks, so that its card doesn't look as if nothing had been called. */
export function MissingDetails() {
  return (
    <ToolSectionView>
      <Text style={styles.missing}>{t('toolView.noDetails')}</Text>
    </ToolSectionView>
  );
}

type CodeViewProps = {
  code: string;
  language?: string;
  /** The user may be about to allow what it says. */
  isInput?: boolean;
};

/** Plain text in the monospaced font. A very long text is shown in parts, on request. */
export function CodeView({ code, isInput = false }: CodeViewProps) {
  const [times, setTimes] = useUnfolded(isInput ? 'input' : 'code');
  const shownChars = CHARS_AT_ONCE * 2 ** times;
  const hiddenChars = code.length - shownChars;
  const shown = hiddenChars > 0 ? `${code.slice(0, shownChars)}…` : code;
  return (
    <View style={styles.code}>
      <TextPieces text={isInput ? revealHidden(shown) : shown} style={styles.codeText} />
      {hiddenChars > 0 && (
        <TextButton
          label={t('toolView.showMore', { count: hiddenChars })}
          expanded={false}
          onPress={() => setTimes(times + 1)}
          style={styles.more}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  error: {
    flexDirection: 'row',
    gap: ui.space[2],
    maxHeight: ERROR_MAX_HEIGHT,
    overflow: 'hidden',
    marginBottom: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.box.error.border,
    backgroundColor: theme.colors.box.error.background,
  },
  errorText: { flex: 1, minWidth: 0, ...ui.type.label, color: theme.colors.ink.box.error.text },
  section: { marginBottom: ui.space[3] },
  fullWidth: { marginHorizontal: -TOOL_BODY_INSET },
  sectionTitle: {
    ...ui.type.label,
    ...semiBoldText(),
    marginBottom: ui.space[2],
    marginHorizontal: ui.space[3],
    textTransform: 'uppercase',
    color: theme.colors.textSecondary,
  },
  missing: { ...ui.type.secondary, marginHorizontal: ui.space[3], color: theme.colors.textSecondary },
  code: {
    overflow: 'hidden',
    padding: ui.space[3],
    borderRadius: ui.space[2],
    backgroundColor: theme.colors.chat.panelLow,
  },
  codeText: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.text },
  more: { marginTop: ui.space[1] },
}));
