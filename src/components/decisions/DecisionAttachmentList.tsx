import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  attachmentSizeLabel,
  type DecisionAttachment,
  decisionAttachmentsFor,
  previewSessionFor,
} from '@/attention/decisionAttachments';
import type { DecisionCard } from '@/attention/decisionCard';
import { encodePathParam } from '@/components/fileCards/filePathParam';
import { registerSessionPathGroup } from '@/components/fileCards/previewGroups';
import { usePreviewPush } from '@/components/fileCards/previewPush';
import { sessionFileHref } from '@/components/fileCards/previewRoutes';
import { FileIcon } from '@/components/ui/FileIcon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { saysFileIsMissing } from '@/sync/files/sessionFileStatCoalescer';
import { sessionFileStat } from '@/sync/ops/sessionFiles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

type DecisionAttachmentListProps = {
  card: DecisionCard;
  /** The conversation whose files they are, where it is not the card's own. */
  previewSessionId?: string;
  testID?: string;
};

/** The files of a card, each opened in the preview, which pages through them all. */
export function DecisionAttachmentList({ card, previewSessionId, testID }: DecisionAttachmentListProps) {
  const attachments = decisionAttachmentsFor(card);
  if (attachments.length === 0) return null;
  const sessionId = previewSessionId ?? previewSessionFor(card);
  return <Attachments attachments={attachments} sessionId={sessionId} testID={testID} />;
}

function Attachments({
  attachments,
  sessionId,
  testID,
}: {
  attachments: readonly DecisionAttachment[];
  sessionId: string | null;
  testID: string | undefined;
}) {
  const push = usePreviewPush();
  const paths = attachments.map(({ canonicalPath }) => canonicalPath);
  const { data: missing } = useKeyedLoad(sessionId ? [sessionId, ...paths] : null, ([session]) =>
    missingFiles(session, paths),
  );
  const present = paths.filter((path) => !missing?.has(path));
  const open = (path: string) => {
    if (!sessionId) return;
    const group = registerSessionPathGroup(sessionId, present);
    push(sessionFileHref(sessionId, encodePathParam(path), group));
  };

  return (
    <View style={styles.list} testID={testID}>
      <Text style={styles.detail}>{t('i18nWobba.decisionAttachments')}</Text>
      {attachments.map(({ canonicalPath, name, size }) => {
        const isMissing = !present.includes(canonicalPath);
        const detail = isMissing ? t('i18nWobba.decisionAttachmentMissing') : attachmentSizeLabel(size);
        return (
          <PlainPressable
            key={canonicalPath}
            aria-label={t('i18nWobba.decisionAttachmentOpen', { name })}
            disabled={isMissing || !sessionId}
            onPress={() => open(canonicalPath)}
            pressedStyle={styles.pressed}
            style={[styles.file, { opacity: isMissing ? 0.45 : 1 }]}
          >
            <FileIcon fileName={name} size={22} />
            <View style={styles.words}>
              <Text numberOfLines={1} style={styles.name}>
                {revealHidden(name)}
              </Text>
              {detail && (
                <Text numberOfLines={1} style={styles.detail}>
                  {detail}
                </Text>
              )}
            </View>
          </PlainPressable>
        );
      })}
    </View>
  );
}

/** A file whose check gives no clear answer counts as present. */
async function missingFiles(sessionId: string, paths: readonly string[]): Promise<ReadonlySet<string>> {
  const checks = paths.map((path) => sessionFileStat(sessionId, path).then(saysFileIsMissing, () => false));
  const isMissing = await Promise.all(checks);
  return new Set(paths.filter((_path, index) => isMissing[index]));
}

const styles = StyleSheet.create((theme) => ({
  list: { gap: ui.space[1] },
  file: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: ui.control.input,
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: 1,
    borderColor: theme.colors.divider,
  },
  pressed: { opacity: 0.7 },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.bodySmall, color: theme.colors.text },
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
