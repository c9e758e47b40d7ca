/** The card of one text file that an agent made. Where the file lies on this computer, it offers other ways to open it. */

import { useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useLocalFileMenu } from '@/components/files/useLocalFileMenu';
import { Button } from '@/components/ui/Button';
import { FileIcon } from '@/components/ui/FileIcon';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const MENU_WIDTH = 200;

type TextArtifactCardProps = {
  file: { title: string; detail: string; path: string; absolutePath?: string };
  canUseLocalFilesystem?: boolean;
  onPreview: (path: string) => void;
  /** Inside another card: without a frame of its own. */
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
    <View
      style={[styles.card, !embedded && styles.framed]}
      onPointerEnter={menu.prefetchApplications}
      {...{ onContextMenu }}
    >
      <PlainPressable onPress={() => onPreview(target)} feedback="fill" style={styles.main}>
        <View style={styles.icon}>
          <FileIcon fileName={file.title} size={30} />
        </View>
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.title}>
            {file.title}
          </Text>
          <Text numberOfLines={1} style={styles.detail}>
            {file.detail}
          </Text>
        </View>
      </PlainPressable>
      {menu.kind === 'desktop' && (
        <View ref={menuButton} style={styles.menuButton}>
          <Button
            size="compact"
            variant="secondary"
            label={t('contextMenu.openWithOtherApplication')}
            onPress={openMenu}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { minHeight: 74, flexDirection: 'row', alignItems: 'center', borderRadius: ui.radius.card },
  framed: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  main: {
    flex: 1,
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.card,
  },
  icon: {
    width: ui.control.large,
    height: ui.control.large,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panel,
  },
  words: { flex: 1, minWidth: 0, gap: ui.space[1] },
  title: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
  menuButton: { paddingRight: ui.space[3] },
}));
