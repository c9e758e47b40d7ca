/** The files of the next message, with the progress of their transfer to the machine. */
import { useEffect, useEffectEvent, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea, touchGap, touchSlop } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import { attachmentIconName, elideFileName, formatAttachmentSize } from '@/sync/attachments/fileNames';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ComposerThumbnail } from './ComposerThumbnail';

type ComposerAttachmentBarProps = {
  attachments: readonly ComposerAttachment[];
  onRemove?: (id: string) => void;
  onRetry?: (id: string) => void;
};

const THUMBNAIL_SIZE = 18;
const BUTTON_SIZE = 20;
const BUTTON_SLOP = 6;
const MAX_WIDTH = 260;
/** The number of characters that fit beside the detail and the buttons. */
const NAME_CHARS = 16;
const FAILED_NAME_CHARS = 14;

export function ComposerAttachmentBar({ attachments, onRemove, onRetry }: ComposerAttachmentBarProps) {
  const bar = useRef<ScrollView>(null);
  const shownCount = useRef(0);
  const places = useRef(new Map<string, number>());

  // Scrolls to a file that has failed, since nothing can be sent until it is handled, or else to the newest one.
  const failedId = attachments.find(({ transfer }) => transfer.state === 'failed')?.id;
  const reveal = useEffectEvent(() => {
    const place = failedId && places.current.get(failedId);
    if (place) bar.current?.scrollTo({ x: place - ui.space[3], animated: false });
    else bar.current?.scrollToEnd({ animated: false });
  });
  useEffect(() => {
    if (failedId) reveal();
  }, [failedId]);

  const followGrowth = () => {
    if (attachments.length > shownCount.current) reveal();
    shownCount.current = attachments.length;
  };

  if (attachments.length === 0) return null;
  return (
    <ScrollView
      ref={bar}
      horizontal
      keyboardShouldPersistTaps="always"
      onContentSizeChange={followGrowth}
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.pills}
      style={styles.bar}
      testID="composer-attachments"
    >
      {attachments.map((attachment) => (
        <View
          key={attachment.id}
          onLayout={({ nativeEvent }) => places.current.set(attachment.id, nativeEvent.layout.x)}
        >
          <AttachmentPill attachment={attachment} onRemove={onRemove} onRetry={onRetry} />
        </View>
      ))}
    </ScrollView>
  );
}

export function AttachmentPill({
  attachment,
  onRemove,
  onRetry,
}: Omit<ComposerAttachmentBarProps, 'attachments'> & { attachment: ComposerAttachment }) {
  const { textSecondary, warningCritical } = useUnistyles().theme.colors;
  const { id, name, thumbUri, transfer } = attachment;
  const error = transfer.state === 'failed' ? transferErrorText(transfer.error) : null;
  const hasFailed = error !== null;
  const isWaiting = transfer.state === 'waiting';
  const label = hasFailed ? t('i18nSession.transferError', { name, error }) : name;
  const detail = detailOf(attachment);
  return (
    <View
      style={[styles.pill, !isWaiting && styles.briefPill, hasFailed && styles.failedPill]}
      testID={`composer-attachment-${id}`}
    >
      <PlainPressable
        accessibilityLabel={label}
        onPress={hasFailed ? () => Modal.alert(t('i18nSession.transferFailed'), label) : undefined}
        style={styles.file}
      >
        {thumbUri ? (
          <ComposerThumbnail uri={thumbUri} size={THUMBNAIL_SIZE} style={styles.thumbnail} />
        ) : (
          <Icon
            name={isWaiting ? 'time-outline' : attachmentIconName(attachment)}
            size={16}
            color={hasFailed ? warningCritical : textSecondary}
          />
        )}
        <Text numberOfLines={1} style={[styles.name, hasFailed && styles.failedName]}>
          {elideFileName(name, hasFailed ? FAILED_NAME_CHARS : NAME_CHARS)}
        </Text>
        {detail && (
          <Text numberOfLines={1} style={styles.detail}>
            {detail}
          </Text>
        )}
      </PlainPressable>
      <View style={styles.buttons}>
        {hasFailed && onRetry && (
          <PillButton
            icon="refresh"
            label={t('i18nSession.retryTransfer', { name })}
            onPress={() => onRetry(id)}
            testID={`composer-attachment-retry-${id}`}
          />
        )}
        <PillButton
          icon="close"
          label={t('i18nSession.removeAttachment', { name })}
          onPress={() => onRemove?.(id)}
          testID={`composer-attachment-remove-${id}`}
        />
      </View>
    </View>
  );
}

function PillButton({
  icon,
  label,
  onPress,
  testID,
}: {
  icon: IconName;
  label: string;
  onPress: () => void;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      accessibilityLabel={label}
      feedback="fill"
      hitSlop={touchSlop(BUTTON_SIZE)}
      onPress={onPress}
      style={styles.button}
      testID={testID}
    >
      <Icon name={icon} size={14} color={textSecondary} />
    </PlainPressable>
  );
}

function detailOf({ transfer, size }: ComposerAttachment): string | null {
  if (transfer.state === 'failed') return t('i18nSession.transferFailed');
  if (transfer.state === 'waiting') return t('i18nSession.transferWaiting');
  if (transfer.state === 'uploading') return `${Math.round(transfer.progress * 100)}%`;
  return formatAttachmentSize(size);
}

const ERROR_TEXTS = new Map<string, () => string>([
  ['session-attachment:no-machine', () => t('i18nSession.attachmentNoMachine')],
  ['session-attachment:upgrade', () => t('i18nSession.attachmentUpgrade')],
]);

/** Some errors are codes, so that their text follows the language. */
function transferErrorText(error: string): string {
  const [, mb] = /^session-attachment:limit:([^:]*)/.exec(error) ?? [];
  return mb === undefined ? (ERROR_TEXTS.get(error)?.() ?? error) : t('i18nSession.attachmentLimit', { mb });
}

const styles = StyleSheet.create((theme) => ({
  bar: { flexGrow: 0 },
  pills: {
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingTop: ui.space[3],
    paddingBottom: ui.space[1],
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: ui.control.compact,
    paddingLeft: 10,
    paddingRight: 6,
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panel,
  },
  file: { flexDirection: 'row', alignItems: 'center', gap: 6, flexShrink: 1, minWidth: 0 },
  briefPill: { maxWidth: MAX_WIDTH },
  failedPill: { borderColor: theme.colors.warningCritical },
  thumbnail: { borderRadius: 4 },
  name: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  failedName: { color: theme.colors.ink.warningCritical },
  detail: { ...ui.type.caption, flexShrink: 0, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', gap: touchGap(BUTTON_SIZE, BUTTON_SLOP) },
  button: {
    ...hitArea(BUTTON_SLOP),
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
}));
