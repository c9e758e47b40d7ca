/** What another app shared along with a message: pictures, files, links and text. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { RemoteImage } from '@/components/media/RemoteImage';
import { useResolvedImagePath } from '@/components/media/useResolvedImages';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import type { ParsedShareMessage } from '@/sync/share/shareMessage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { revealHidden } from '@/utils/revealHidden';
import { CHAT_IMAGE_CELL } from '../images/ImageCell';

type SharedMessageExtrasProps = {
  share: ParsedShareMessage;
  messageId: string;
  sessionId: string;
  onPreviewImage: (uri: string) => void;
};

export function SharedMessageExtras({
  share,
  messageId,
  sessionId,
  onPreviewImage,
}: SharedMessageExtrasProps) {
  const { theme } = useUnistyles();
  const { attachments, links } = share;
  const images = attachments.filter(({ kind }) => kind === 'image');
  const files = attachments.filter(({ kind }) => kind === 'file');
  return (
    <View style={styles.extras} testID={`share-extras-${messageId}`}>
      <View style={styles.tag}>
        <Icon name="share-outline" size={12} color={theme.colors.textSecondary} />
        <Text style={styles.tagText}>{t('i18nSession.fromShare')}</Text>
      </View>
      {images.length > 0 && (
        <View style={styles.images}>
          {images.map(({ name, path }, place) =>
            path ? (
              <SharedImage
                key={place}
                name={name}
                path={path}
                sessionId={sessionId}
                onPress={onPreviewImage}
              />
            ) : (
              <FileChip key={place} name={name} />
            ),
          )}
        </View>
      )}
      {files.map(({ name }, place) => (
        <FileChip key={place} name={name} />
      ))}
      {links.map((url, place) => (
        <LinkChip key={place} url={url} title={links.length === 1 ? share.title : undefined} />
      ))}
      {!!share.sharedText && (
        <Text numberOfLines={4} style={styles.sharedText}>
          {share.sharedText}
        </Text>
      )}
    </View>
  );
}

type SharedImageProps = { name: string; path: string; sessionId: string; onPress: (uri: string) => void };

function SharedImage({ name, path, sessionId, onPress }: SharedImageProps) {
  const { uri, error } = useResolvedImagePath(path, sessionId);
  const onLongPress = useCardLongPress();
  if (uri) {
    return (
      <PlainPressable accessibilityLabel={name} onPress={() => onPress(uri)} onLongPress={onLongPress}>
        <RemoteImage uri={uri} resizeMode="cover" style={imageBox} />
      </PlainPressable>
    );
  }
  if (error) return <FileChip name={name} />;
  return (
    <View style={[imageBox, styles.waiting]}>
      <ActivityIndicator size="small" />
    </View>
  );
}

function FileChip({ name }: { name: string }) {
  return (
    <View style={styles.chip}>
      <FileIcon fileName={name} size={20} />
      <Text numberOfLines={1} style={styles.name}>
        {revealHidden(name)}
      </Text>
    </View>
  );
}

function LinkChip({ url, title }: { url: string; title?: string }) {
  const { theme } = useUnistyles();
  const onLongPress = useCardLongPress();
  const open = () =>
    openExternalUrl(url).catch((error) => Modal.alert(t('common.error'), failureText(error)));
  return (
    <PlainPressable role="link" onPress={open} onLongPress={onLongPress} style={styles.chip}>
      <Icon name="link-outline" size={18} color={theme.colors.textLink} />
      <View style={styles.words}>
        {!!title && <Text style={styles.name}>{title}</Text>}
        <Text numberOfLines={1} style={styles.address}>
          {url}
        </Text>
      </View>
    </PlainPressable>
  );
}

const imageBox = { width: CHAT_IMAGE_CELL, height: CHAT_IMAGE_CELL, borderRadius: ui.radius.control };

const styles = StyleSheet.create((theme) => ({
  extras: { gap: ui.space[2], paddingVertical: ui.space[1] },
  tag: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  tagText: { ...ui.type.caption, color: theme.colors.textSecondary },
  images: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', gap: 6 },
  waiting: { alignItems: 'center', justifyContent: 'center', backgroundColor: theme.colors.chat.panelLow },
  chip: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    maxWidth: '100%',
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surface,
  },
  words: { flexShrink: 1, minWidth: 0 },
  name: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
  address: { ...ui.type.label, color: theme.colors.ink.textLink },
  sharedText: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
