import { Image } from 'expo-image';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { useIconPicture } from '@/hooks/useIconPicture';
import { ui } from '@/theme/sizeTokens';
import { isLoadableIconUrl, safeBrandColor } from './connectorIconRules';

const ON_BRAND_COLOR = '#FFFFFF';
const IMAGE_SHARE = 0.66;
const GLYPH_SHARE = 0.55;
/** From this size on the tile has the corners of a card. */
const LARGE_SIZE = 52;

export type ConnectorIconProps = {
  iconUrl?: string | null;
  /** The glyph for a connector without an image. */
  icon?: string;
  /** The brand's colour, behind the glyph. */
  color?: string | null;
  size?: number;
  /** The glyph of connectors that name none. */
  fallbackIcon?: IconName;
  testID?: string;
};

/** A connector's image, and until it has loaded a glyph on the colour of its brand. */
export function ConnectorIcon({
  iconUrl,
  icon,
  color,
  size = ui.control.default,
  fallbackIcon = 'radio-outline',
  testID,
}: ConnectorIconProps) {
  const { colors } = useUnistyles().theme;
  const { picture, isThere, onLoad, onError } = useIconPicture(
    isLoadableIconUrl(iconUrl) ? iconUrl.trim() : null,
  );
  const brandColor = isThere ? undefined : safeBrandColor(color);
  const imageSize = Math.round(size * IMAGE_SHARE);
  return (
    <View
      testID={testID}
      style={[
        styles.tile,
        { width: size, height: size, borderRadius: size >= LARGE_SIZE ? ui.radius.card : ui.radius.control },
        !!brandColor && { backgroundColor: brandColor },
      ]}
    >
      {picture && (
        <View style={!isThere && styles.coming}>
          <Image
            source={{ uri: picture }}
            contentFit="contain"
            accessibilityLabel=""
            onLoad={onLoad}
            onError={onError}
            style={{ width: imageSize, height: imageSize }}
            testID={testID && `${testID}-image`}
          />
        </View>
      )}
      {!isThere && (
        <Icon
          name={namedIcon(icon, fallbackIcon)}
          size={Math.round(size * GLYPH_SHARE)}
          color={brandColor ? ON_BRAND_COLOR : colors.text}
          testID={testID && `${testID}-glyph`}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  tile: {
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: theme.colors.surfaceHighest,
  },
  coming: { position: 'absolute', opacity: 0 },
}));
