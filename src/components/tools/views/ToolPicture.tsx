/** A picture in the card of a tool, and what can be done with it. */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openImagePreview } from '@/components/media/openImagePreview';
import { RemoteImage } from '@/components/media/RemoteImage';
import { useSaveMedia } from '@/components/media/useSaveMedia';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

type ToolPictureProps = {
  uri: string;
  /** The name under which the preview saves it. */
  fileName?: string;
  /** False for a picture without a preview. */
  opens?: boolean;
  expiredText?: string;
  /** Sets the height, which by default follows from a screen's aspect ratio. */
  style?: StyleProp<ViewStyle>;
};

export function ToolPicture({ uri, fileName, opens = true, expiredText, style }: ToolPictureProps) {
  const image = <RemoteImage uri={uri} resizeMode="contain" expiredText={expiredText} style={styles.image} />;
  const frame = [styles.frame, style ?? styles.screen];
  if (!opens) return <View style={frame}>{image}</View>;
  return (
    <PlainPressable
      testID="tool-picture"
      aria-label={t('i18nWobba.image')}
      onPress={() => openImagePreview({ uri, fileName })}
      pressedStyle={styles.pressed}
      style={frame}
    >
      {image}
    </PlainPressable>
  );
}

/** A caption for the picture, and the button that saves it. */
export function ToolPictureFooter({
  children,
  ...file
}: {
  uri: string;
  fileName: string;
  children?: ReactNode;
}) {
  return (
    <View style={styles.footer}>
      <View style={styles.words}>{children}</View>
      <DownloadPill {...file} />
    </View>
  );
}

function DownloadPill({ uri, fileName }: { uri: string; fileName: string }) {
  const { colors } = useUnistyles().theme;
  const { saving, save } = useSaveMedia(uri, fileName);
  return (
    <Button
      size="compact"
      variant="secondary"
      label={t('common.download')}
      leading={
        <Icon name={saving ? 'hourglass-outline' : 'download-outline'} size={14} color={colors.text} />
      }
      onPress={save}
      testID="tool-picture-download"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: {
    width: '100%',
    overflow: 'hidden',
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  pressed: { opacity: 0.85 },
  screen: { aspectRatio: 1.6 },
  image: { flex: 1 },
  footer: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], paddingVertical: ui.space[2] },
  words: { flex: 1, minWidth: 0 },
}));
