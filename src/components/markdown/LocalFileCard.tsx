/**
 * A paragraph that is nothing but the path of a file. On the computer that has the file, its menu offers what that
 * computer can do with it.
 */
import { use } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { copyPath, revealInFileManagerLabel } from '@/components/fileCards/localFileMenu';
import { useOpenWithApplications } from '@/components/fileCards/useLocalFileMenu';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import { localFileActions, NO_LOCAL_FILE_ACTIONS } from '@/platform/localFileActions';
import { logArtifactOpen, type OpenWithApplication } from '@/platform/openWith';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { errorText, failureText } from '@/utils/errorText';
import { revealHidden } from '@/utils/revealHidden';
import { BLOCK_MARGIN } from './blockColumn';
import { MarkdownViewContext } from './markdownContext';

type LocalFileCardProps = { path: string; onPress: (path: string) => void };

export function LocalFileCard({ path, onPress }: LocalFileCardProps) {
  const { theme } = useUnistyles();
  const { canUseLocalFilesystem, resolveLocalFilePath } = use(MarkdownViewContext);
  const target = resolveLocalFilePath?.(path) ?? path;
  const name = fileCardName(path);
  const actions = canUseLocalFilesystem ? localFileActions() : NO_LOCAL_FILE_ACTIONS;
  const { applications, prefetchApplications } = useOpenWithApplications(
    target,
    actions,
    'markdown-local-file-card',
  );
  const openBubbleMenu = useCardLongPress();
  const onContextMenu = useContextMenuTrigger((): ContextMenuEntry[] => [
    {
      key: 'open',
      label: t('contextMenu.openFile'),
      icon: 'open-outline',
      onSelect: () => onPress(path),
    },
    ...(actions.kind === 'desktop' ? desktopEntries(target, actions, applications()) : []),
    {
      key: 'copy-path',
      label: t('contextMenu.copyPath'),
      icon: 'copy-outline',
      onSelect: () => copyPath(target),
    },
  ]);
  return (
    <PlainPressable
      testID="local-file-card"
      aria-label={name}
      onPress={() => onPress(path)}
      onLongPress={openBubbleMenu}
      onHoverIn={prefetchApplications}
      pressedStyle={styles.pressed}
      style={styles.card}
      {...{ onContextMenu }}
    >
      <FileIcon fileName={name} size={22} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {revealHidden(name)}
        </Text>
        <Text numberOfLines={1} style={styles.path}>
          {revealHidden(path)}
        </Text>
      </View>
      <Icon name="chevron-forward" size={16} color={theme.colors.textSecondary} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    marginVertical: BLOCK_MARGIN,
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  pressed: { opacity: 0.75 },
  words: { flexGrow: 1, flexShrink: 1, minWidth: 0 },
  name: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  path: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));

type DesktopActions = Extract<ReturnType<typeof localFileActions>, { kind: 'desktop' }>;

function desktopEntries(
  target: string,
  { reveal, openWithApplication }: DesktopActions,
  applications: readonly OpenWithApplication[],
): ContextMenuEntry[] {
  const reporting = (action: string, run: () => Promise<unknown>) => () =>
    run().catch((error: unknown) => {
      logArtifactOpen(`local-file-card ${action} failed path=${target}: ${errorText(error)}`, 'error');
      Modal.alert(t('common.error'), `${failureText(error)}\n\n${target}`);
    });
  const items = applications.map((application) => ({
    key: `open-with-${application.path}`,
    label: application.name,
    onSelect: reporting('open-with', () => openWithApplication(target, application)),
  }));
  const openWith: ContextMenuEntry = {
    type: 'submenu',
    key: 'open-with',
    label: t('contextMenu.openWithOtherApplication'),
    icon: 'apps-outline',
    items,
  };
  return [
    {
      key: 'reveal',
      label: revealInFileManagerLabel(),
      icon: 'folder-open-outline',
      onSelect: reporting('reveal', () => reveal(target)),
    },
    ...(items.length > 0 ? [openWith] : []),
  ];
}
