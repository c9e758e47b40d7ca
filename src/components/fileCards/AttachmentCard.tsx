/** The card of a file in a conversation, whoever sent it: a glyph, its name, and a line about it. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable, type PlainPressableProps } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';

const MIN_WIDTH = 220;
const MAX_WIDTH = 360;
const RADIUS = 14;

type AttachmentCardProps = Omit<PlainPressableProps, 'children' | 'style' | 'feedback'> & {
  name: string;
  /** For example "Document · PDF". */
  subtitle: string;
  /** A button at the end of the card, where the chevron would stand. */
  action?: ReactNode;
  /** Makes the card as wide as its column. */
  fill?: boolean;
  /** Draws no border, for a card that lies inside another one. */
  frameless?: boolean;
};

export function AttachmentCard({
  name,
  subtitle,
  action,
  fill,
  frameless,
  testID,
  ...press
}: AttachmentCardProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  const frame = [styles.card, !frameless && styles.framed, fill ? styles.filling : styles.hugging];
  const content = (
    <>
      <View style={styles.glyph}>
        <FileIcon fileName={name} />
      </View>
      <View style={styles.words}>
        <Text numberOfLines={action ? 2 : 1} style={styles.name}>
          {revealHidden(name)}
        </Text>
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      </View>
    </>
  );
  if (!action) {
    return (
      <PlainPressable {...press} testID={testID} style={[frame, styles.content]}>
        {content}
        {!!press.onPress && !press.disabled && (
          <Icon name="chevron-forward" size={16} color={textSecondary} />
        )}
      </PlainPressable>
    );
  }
  return (
    <View testID={testID} style={frame}>
      <PlainPressable {...press} style={[styles.content, styles.beside]}>
        {content}
      </PlainPressable>
      <View style={styles.action}>{action}</View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: RADIUS,
  },
  framed: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  filling: { alignSelf: 'stretch' },
  hugging: {
    minWidth: MIN_WIDTH,
    maxWidth: MAX_WIDTH,
    // In browsers, a long name would otherwise widen the card beyond its column.
    _web: { maxWidth: `min(${MAX_WIDTH}px, 100%)` },
  },
  content: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[2],
  },
  beside: { flex: 1, minWidth: 0, borderRadius: RADIUS },
  action: { paddingRight: ui.space[2] },
  glyph: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: theme.colors.surfaceHighest,
  },
  words: { flexGrow: 1, flexShrink: 1, minWidth: 0 },
  name: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
