/** Replacements for an interface: bars while it is being written, and the reason when it can't be shown. */
import { type ReactNode, use, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { TextIsFinal } from '../textIsFinal';
import { pieceStyles } from './pieceStyles';

/**
 * Replaces an interface whose end is missing. Shows `children` while the rest may still arrive, and an error once the
 * answer has ended.
 */
export function UnfinishedBlock({ source, children }: { source: string; children: ReactNode }) {
  return use(TextIsFinal) ? <BlockError message={t('inlineUi.unfinished')} source={source} /> : children;
}

/**
 * Replaces a page until its answer is complete. If the page ran before, it would start anew then, without what was typed
 * into it.
 */
export function UnfinishedPage({ source }: { source: string }) {
  return (
    <View style={styles.page}>
      <UnfinishedBlock source={source}>
        <Text style={pieceStyles.caption}>{t('inlineUi.generating')}</Text>
      </UnfinishedBlock>
    </View>
  );
}

/** `bars` contains their widths as shares of the panel's width. */
export function BlockSkeleton({ bars }: { bars: readonly number[] }) {
  return bars.map((share) => <View key={share} style={[styles.bar, { width: `${share * 100}%` }]} />);
}

/** A press shows the agent's source text. */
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
  page: { minHeight: 120, padding: ui.space[3], alignItems: 'center', justifyContent: 'center' },
  bar: { height: 12, borderRadius: 6, backgroundColor: theme.colors.surfaceRipple },
  error: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], borderRadius: ui.space[1] },
  source: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
