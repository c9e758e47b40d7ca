/** The frame of every preview: the file's icon and name, what can be done with it, and below that the file. */
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { announce } from '@/platform/announce';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';

export function FilePreviewPage({
  name,
  isFolder = false,
  actions,
  children,
}: {
  name: string;
  isFolder?: boolean;
  actions?: ReactNode;
  /** Fills the rest of the page. */
  children: ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const shownName = revealHidden(name);
  // The page's heading is the same for every file, also after a step to the next one.
  useEffect(() => announce(shownName), [shownName]);
  return (
    <View style={styles.page} testID="file-preview-page">
      <View style={styles.header}>
        {isFolder ? (
          <Icon name="folder" size={20} color={textSecondary} />
        ) : (
          <FileIcon fileName={name} size={20} />
        )}
        <Text role="heading" aria-level={2} numberOfLines={2} style={styles.name}>
          {shownName}
        </Text>
        {actions}
      </View>
      <View style={styles.content}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, minHeight: 0, backgroundColor: theme.colors.surface },
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    gap: ui.space[2],
    minHeight: ui.control.input + ui.space[3],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  name: { ...ui.type.label, ...semiBoldText(), flex: 1, minWidth: 120, color: theme.colors.text },
  content: { flex: 1, minHeight: 0 },
}));
