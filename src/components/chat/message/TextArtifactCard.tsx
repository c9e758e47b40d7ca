/**
 * The card of one text file that an agent made. If the file is on this computer, it offers other ways to open it. Nothing
 * shows it yet.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { AttachmentCard } from '@/components/fileCards/AttachmentCard';
import { useLocalFileMenu } from '@/components/fileCards/useLocalFileMenu';
import { Button } from '@/components/ui/Button';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { t } from '@/text';

const MENU_WIDTH = 200;

type TextArtifactCardProps = {
  file: { title: string; detail: string; path: string; absolutePath?: string };
  canUseLocalFilesystem?: boolean;
  onPreview: (path: string) => void;
  /** The card is inside another one, and has no frame of its own. */
  embedded?: boolean;
};

export function TextArtifactCard({
  file,
  canUseLocalFilesystem = false,
  onPreview,
  embedded,
}: TextArtifactCardProps) {
  const target = file.absolutePath ?? file.path;
  const menu = useLocalFileMenu({ target, canUseLocalFilesystem, onPreview, reason: 'artifact-card' });
  const onContextMenu = useContextMenuTrigger(menu.buildEntries, { width: MENU_WIDTH });
  const menuButton = useRef<View>(null);
  const openMenu = async () =>
    ContextMenu.open({
      point: await measureAnchorPoint(menuButton),
      entries: menu.buildEntries(),
      width: MENU_WIDTH,
    });

  return (
    <AttachmentCard
      name={file.title}
      subtitle={file.detail}
      fill
      frameless={embedded}
      onPress={() => onPreview(target)}
      onHoverIn={menu.prefetchApplications}
      action={
        menu.kind === 'desktop' && (
          <View ref={menuButton}>
            <Button
              size="compact"
              variant="secondary"
              label={t('contextMenu.openWithOtherApplication')}
              onPress={openMenu}
            />
          </View>
        )
      }
      {...{ onContextMenu }}
    />
  );
}
