/** A paragraph that is really an attachment: a press opens the file's preview. */
import { use } from 'react';
import { View } from 'react-native';
import { useCardLongPress } from '@/components/chat/selection/useBubbleSelection';
import {
  attachmentGroupEntries,
  registerPreviewGroup,
  stableAttachmentSourceKey,
} from '@/components/files/previewGroups';
import { usePreviewPush } from '@/components/files/previewPush';
import { attachmentFileHref } from '@/components/files/previewRoutes';
import { Button } from '@/components/ui/Button';
import { FileIcon } from '@/components/ui/FileIcon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { fileCardStyles } from './fileCardStyles';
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
    <View testID="attachment-file-card" style={fileCardStyles.card}>
      <PlainPressable
        aria-label={name}
        onPress={open}
        onLongPress={openBubbleMenu}
        feedback="fill"
        style={fileCardStyles.main}
      >
        <FileIcon fileName={name} size={24} />
        <Text numberOfLines={2} style={[fileCardStyles.name, fileCardStyles.words]}>
          {name}
        </Text>
      </PlainPressable>
      <View style={fileCardStyles.action}>
        <Button size="compact" variant="secondary" label={t('common.preview')} onPress={open} />
      </View>
    </View>
  );
}
