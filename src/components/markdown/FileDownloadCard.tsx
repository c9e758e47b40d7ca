/** A paragraph that is really an attachment: pressing it opens the file's preview. */
import { use } from 'react';
import { View } from 'react-native';
import { AttachmentCard } from '@/components/fileCards/AttachmentCard';
import { fileCardSubtitle } from '@/components/fileCards/fileCardText';
import {
  attachmentGroupEntries,
  registerPreviewGroup,
  stableAttachmentSourceKey,
} from '@/components/fileCards/previewGroups';
import { usePreviewPush } from '@/components/fileCards/previewPush';
import { attachmentFileHref } from '@/components/fileCards/previewRoutes';
import { Button } from '@/components/ui/Button';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { t } from '@/text';
import { fileBlockStyle } from './blockColumn';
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
    <View style={fileBlockStyle}>
      <AttachmentCard
        testID="attachment-file-card"
        aria-label={name}
        name={name}
        subtitle={fileCardSubtitle(name)}
        onPress={open}
        onLongPress={openBubbleMenu}
        action={<Button size="compact" variant="secondary" label={t('common.preview')} onPress={open} />}
      />
    </View>
  );
}
