/** Asks in which of a repository's working trees a fork should run. */

import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { LineEnd } from '@/components/ui/LineEnd';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { Worktree } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

type ForkWorkdirModalProps = {
  worktrees: readonly Worktree[];
  currentWorkdir?: string;
  /** Without a path the fork stays in the current directory. */
  onChoose: (workdir?: string) => void;
  onClose: () => void;
};

export function ForkWorkdirModal({ worktrees, currentWorkdir, onChoose, onClose }: ForkWorkdirModalProps) {
  const [chosen, setChosen] = useState<string>();
  return (
    <GlassCard style={styles.dialog} testID="fork-workdir">
      <AppModalHeader title={t('forkWorkdir.title')} subtitle={t('forkWorkdir.subtitle')} />
      <ScrollView role="radiogroup" style={styles.choices}>
        <Choice
          path={currentWorkdir || t('forkWorkdir.currentFallback')}
          detail={t('forkWorkdir.currentLabel')}
          chosen={chosen === undefined}
          onPress={() => setChosen(undefined)}
        />
        {worktrees
          .filter(({ isCurrent }) => !isCurrent)
          .map(({ path, branch, isMain }) => (
            <Choice
              key={path}
              path={path}
              detail={[branch, isMain && t('forkWorkdir.mainLabel')].filter(Boolean).join(' · ')}
              chosen={chosen === path}
              onPress={() => setChosen(path)}
            />
          ))}
      </ScrollView>
      <AppModalFooter>
        <ModalCancelButton onPress={onClose} />
        <ModalButton label={t('forkWorkdir.confirm')} onPress={() => onChoose(chosen)} />
      </AppModalFooter>
    </GlassCard>
  );
}

type ChoiceProps = { path: string; detail: string; chosen: boolean; onPress: () => void };

function Choice({ path, detail, chosen, onPress }: ChoiceProps) {
  return (
    <PlainPressable
      role="radio"
      aria-checked={chosen}
      onPress={onPress}
      feedback="fill"
      style={styles.choice}
    >
      <View style={[styles.ring, chosen && styles.chosenRing]}>{chosen && <View style={styles.dot} />}</View>
      <View style={styles.words}>
        <LineEnd style={styles.path}>{revealHidden(path)}</LineEnd>
        {!!detail && (
          <Text numberOfLines={1} style={styles.detail}>
            {detail}
          </Text>
        )}
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  dialog: { width: '100%', maxWidth: ui.content.dialog },
  choices: { maxHeight: 280 },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[6],
    paddingVertical: ui.space[3],
  },
  ring: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: ui.radius.pill,
    borderColor: theme.colors.divider,
  },
  chosenRing: { borderColor: theme.colors.text },
  dot: { width: 8, height: 8, borderRadius: ui.radius.pill, backgroundColor: theme.colors.text },
  words: { flex: 1, minWidth: 0 },
  path: ui.type.bodySmall,
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
