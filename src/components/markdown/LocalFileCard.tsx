/** A paragraph that is nothing but the path of a file. On the computer where the file lies, it offers what that can do. */
import { use } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { useCardLongPress } from '@/components/chat/selection/useBubbleSelection';
import { fileCardName } from '@/components/files/fileCardText';
import { copyPath, revealInFileManagerLabel } from '@/components/files/localFileMenu';
import { useOpenWithApplications } from '@/components/files/useLocalFileMenu';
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
import { errorText, failureText } from '@/utils/errorText';
import { fileCardStyles } from './fileCardStyles';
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
    <View style={fileCardStyles.card} onPointerEnter={prefetchApplications} {...{ onContextMenu }}>
      <PlainPressable
        testID="local-file-card"
        aria-label={name}
        onPress={() => onPress(path)}
        onLongPress={openBubbleMenu}
        feedback="fill"
        style={fileCardStyles.main}
      >
        <FileIcon fileName={name} size={22} />
        <View style={fileCardStyles.words}>
          <Text numberOfLines={1} style={fileCardStyles.name}>
            {name}
          </Text>
          <Text numberOfLines={1} style={fileCardStyles.path}>
            {path}
          </Text>
        </View>
        <Icon name="chevron-forward" size={16} color={theme.colors.textSecondary} />
      </PlainPressable>
    </View>
  );
}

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
