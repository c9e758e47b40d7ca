/** Chooses the project whose tasks are shown. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { Text } from '@/components/ui/Text';
import type { ProgressWorkspace } from '@/sync/personas/workspaces/progressWorkspaces';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ALL_PROJECTS, recordCount } from './workspaceTexts';

const MENU_WIDTH = 240;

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
  const { textSecondary, textLink } = useUnistyles().theme.colors;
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
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setIsOpen(false)}
        width={MENU_WIDTH}
        testID="progress-repos-menu"
      >
        <View role="radiogroup" style={styles.menu}>
          {options.map(({ key, label }) => (
            <PlainPressable
              key={key ?? ''}
              role="radio"
              aria-checked={key === chosen}
              feedback="fill"
              onPress={() => {
                setIsOpen(false);
                onChoose(key);
              }}
              style={styles.option}
            >
              <Text numberOfLines={1} style={[styles.optionText, key === chosen && styles.chosen]}>
                {label}
              </Text>
              {key === chosen && <Icon name="checkmark" size={ui.space[4]} color={textLink} />}
            </PlainPressable>
          ))}
        </View>
      </FloatingPopover>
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
  menu: { padding: ui.space[1] },
  option: {
    minHeight: ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
  },
  optionText: { ...ui.type.bodySmall, flex: 1, minWidth: 0, color: theme.colors.text },
  chosen: { ...semiBoldText(), color: theme.colors.text },
}));
