/** Chooses the project whose tasks are shown. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ChoiceMenu } from '@/components/ui/popover/ChoiceMenu';
import { Text } from '@/components/ui/Text';
import type { ProgressWorkspace } from '@/sync/personas/workspaces/progressWorkspaces';
import { ui } from '@/theme/sizeTokens';
import { ALL_PROJECTS, recordCount } from './workspaceTexts';

export function RepoFilter({
  repos,
  chosen,
  onChoose,
}: {
  repos: readonly ProgressWorkspace[];
  /** Null for all. */
  chosen: string | null;
  onChoose: (repoKey: string | null) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const anchor = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  const options = [
    { key: null, name: ALL_PROJECTS, label: ALL_PROJECTS },
    ...repos.map((repo) => ({
      key: repo.repoKey,
      name: repo.repoName,
      label: `${repo.repoName} (${recordCount(repo)})`,
    })),
  ];
  return (
    <View ref={anchor} style={styles.place}>
      <PlainPressable
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        feedback="fill"
        style={styles.button}
        testID="progress-repos"
      >
        <Icon name="folder-outline" size={ui.space[4]} color={textSecondary} />
        <Text numberOfLines={1} style={styles.label}>
          {options.find(({ key }) => key === chosen)?.name ?? ALL_PROJECTS}
        </Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={ui.space[4]} color={textSecondary} />
      </PlainPressable>
      <ChoiceMenu
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setIsOpen(false)}
        choices={options}
        chosen={chosen}
        onChoose={onChoose}
        testID="progress-repos-menu"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  place: { alignSelf: 'flex-start', maxWidth: '100%' },
  button: {
    minHeight: ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.card,
  },
  label: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.text },
}));
