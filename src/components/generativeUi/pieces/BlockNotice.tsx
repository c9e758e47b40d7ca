/** What stands in place of an interface: bars while it is written, and the reason when it can't be shown. */
import { type ReactNode, use, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MarkdownViewContext } from '@/components/markdown/markdownContext';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { pieceStyles } from './pieceStyles';

/** In place of an interface whose end has not come: `children` while it still may, as it can't once the answer was stopped. */
export function UnfinishedBlock({ source, children }: { source: string; children: ReactNode }) {
  const { isFinal } = use(MarkdownViewContext);
  return isFinal ? <BlockError message={t('inlineUi.unfinished')} source={source} /> : children;
}

/** The widths are shares of the panel's, from 0 to 1. */
export function BlockSkeleton({ bars }: { bars: readonly number[] }) {
  return bars.map((share) => <View key={share} style={[styles.bar, { width: `${share * 100}%` }]} />);
}

/** A press shows what the agent wrote. */
export function BlockError({ message, source }: { message: string; source: string }) {
  const [open, setOpen] = useState(false);
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <>
      <PlainPressable onPress={() => setOpen(!open)} aria-expanded={open} style={styles.error}>
        <Icon name="alert-circle-outline" size={16} color={textSecondary} />
        <Text style={pieceStyles.caption}>{message}</Text>
      </PlainPressable>
      {open && (
        <Text selectable style={styles.source}>
          {source}
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: { height: 12, borderRadius: 6, backgroundColor: theme.colors.surfaceRipple },
  error: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], borderRadius: ui.space[1] },
  source: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
