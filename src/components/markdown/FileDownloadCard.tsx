/** A paragraph that is really an attachment: pressing it opens the file's preview. */
import { use } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  attachmentGroupEntries,
  registerPreviewGroup,
  stableAttachmentSourceKey,
} from '@/components/fileCards/previewGroups';
import { usePreviewPush } from '@/components/fileCards/previewPush';
import { attachmentFileHref } from '@/components/fileCards/previewRoutes';
import { Button } from '@/components/ui/Button';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { FileIcon } from '@/components/ui/FileIcon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';
import { BLOCK_MARGIN } from './blockColumn';
import { attachmentCardName } from './fileCardTarget';
import { AttachmentGroupContext } from './markdownContext';

type FileDownloadCardProps = { url?: string; fileId?: string; filename: string };

export function FileDownloadCard({ url, fileId, filename }: FileDownloadCardProps) {
  const siblings = use(AttachmentGroupContext);
  const push = usePreviewPush();
  const openBubbleMenu = useCardLongPress();
  const name = attachmentCardName({ url, filename });
  const open = () => {
    const group = siblings ? registerPreviewGroup(attachmentGroupEntries(siblings)) : undefined;
    const sourceKey = fileId || !url ? undefined : stableAttachmentSourceKey(url);
    push(attachmentFileHref({ name, fileId, group, sourceKey }));
  };
  return (
    <View testID="attachment-file-card" style={styles.card}>
      <PlainPressable onPress={open} onLongPress={openBubbleMenu} style={styles.file}>
        <FileIcon fileName={name} size={24} />
        <Text numberOfLines={2} style={styles.name}>
          {revealHidden(name)}
        </Text>
      </PlainPressable>
      <Button size="compact" variant="secondary" label={t('common.preview')} onPress={open} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    marginVertical: BLOCK_MARGIN,
    paddingRight: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  file: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
  },
  name: { ...ui.type.bodySmall, flexGrow: 1, flexShrink: 1, color: theme.colors.text },
}));
