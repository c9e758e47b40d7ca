/**
 * A paragraph that is nothing but the path of a file. On the computer that has the file, its menu offers what that
 * computer can do with it.
 */
import { use } from 'react';
import { View } from 'react-native';
import { AttachmentCard } from '@/components/fileCards/AttachmentCard';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { copyPath, revealInFileManagerLabel } from '@/components/fileCards/localFileMenu';
import { useOpenWithApplications } from '@/components/fileCards/useLocalFileMenu';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { Modal } from '@/modal';
import { localFileActions, NO_LOCAL_FILE_ACTIONS } from '@/platform/localFileActions';
import { logArtifactOpen, type OpenWithApplication } from '@/platform/openWith';
import { t } from '@/text';
import { errorText, failureText } from '@/utils/errorText';
import { fileBlockStyle } from './blockColumn';
import { MarkdownViewContext } from './markdownContext';

type LocalFileCardProps = { path: string; onPress: (path: string) => void };

export function LocalFileCard({ path, onPress }: LocalFileCardProps) {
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
    <View style={fileBlockStyle}>
      <AttachmentCard
        testID="local-file-card"
        aria-label={name}
        name={name}
        subtitle={path}
        onPress={() => onPress(path)}
        onLongPress={openBubbleMenu}
        onHoverIn={prefetchApplications}
        {...{ onContextMenu }}
      />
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
