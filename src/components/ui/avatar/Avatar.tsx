/** The picture of an account, a friend, a session or a machine. */

import { Image } from 'expo-image';
import { memo, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useLazyModule } from '@/hooks/useLazyModule';
import { isModelAvatar } from '@/sync/models/modelAvatars';
import { useSetting } from '@/sync/store/settingsHooks';
import { ui } from '@/theme/sizeTokens';
import { lazyModule } from '@/utils/lazyModule';
import { AvatarBrutalist } from './AvatarBrutalist';
import type { GeneratedAvatarProps } from './AvatarFrame';
import { AvatarGradient } from './AvatarGradient';
import { AvatarSkia } from './AvatarSkia';
import { getVendorFromAvatarId, getVendorIconSource, isVendorAvatarId } from './vendorAvatar';

const modelMarks = lazyModule("the model vendors' marks", () => import('@/sync/models/modelAvatarImages'));

/**
 * At least the header of a ThumbHash, in Base64. In a browser, the image view throws on other strings while
 * it renders.
 */
const THUMBHASH = /^(?:[A-Za-z\d+/]{4}){2,}(?:[A-Za-z\d+/]{2}(?:==)?|[A-Za-z\d+/]{3}=?)?$/;

export type AvatarProps = GeneratedAvatarProps & {
  /** Shown unless the id itself names a picture. */
  imageUrl?: string | null;
  /** The ThumbHash of the picture at `imageUrl`. */
  thumbhash?: string | null;
  /** The vendor whose badge is added if the settings ask for badges. */
  flavor?: string | null;
};

export const Avatar = memo(function Avatar({ imageUrl, thumbhash, flavor, ...generated }: AvatarProps) {
  const { id, size = 48, square = false } = generated;
  const Generated = GENERATED.get(useSetting('avatarStyle')) ?? AvatarGradient;
  const showsBadges = useSetting('showFlavorIcons');
  const [failedUri, setFailedUri] = useState<string>();

  const isModel = isModelAvatar(id);
  const marks = useLazyModule(modelMarks, isModel);

  const isVendor = isVendorAvatarId(id);
  const ownPicture = isVendor
    ? getVendorIconSource(getVendorFromAvatarId(id) ?? (flavor || 'norvo')).uri
    : isModel && marks?.MODEL_AVATAR_IMAGES[id];
  if (isModel && !marks) return <View style={{ width: size, height: size }} />;
  const uri = ownPicture || imageUrl;
  const avatar =
    uri && uri !== failedUri ? (
      <Image
        source={{ uri }}
        contentFit="cover"
        placeholder={!ownPicture && thumbhash && THUMBHASH.test(thumbhash) ? { thumbhash } : null}
        placeholderContentFit="cover"
        // The image view applies `alt` to the placeholder only.
        accessibilityLabel=""
        onError={() => setFailedUri(uri)}
        style={{ width: size, height: size, borderRadius: square ? 0 : size / 2 }}
      />
    ) : (
      <Generated {...generated} />
    );
  if (isVendor || !showsBadges || !flavor) return avatar;
  return (
    <WithBadge size={size} flavor={flavor}>
      {avatar}
    </WithBadge>
  );
});

const GENERATED = new Map([
  ['pixelated', AvatarSkia],
  ['brutalist', AvatarBrutalist],
]);

function WithBadge({ size, flavor, children }: { size: number; flavor: string; children: ReactNode }) {
  const badge = Math.round(size * 0.35);
  const icon = Math.round(size * 0.3);
  return (
    <View style={{ width: size, height: size }}>
      {children}
      <View style={[styles.badge, { width: badge, height: badge }]}>
        <Image
          source={getVendorIconSource(flavor)}
          contentFit="contain"
          accessibilityLabel=""
          style={{ width: icon, height: icon }}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    padding: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surface,
    shadowColor: theme.colors.shadow.color,
    shadowOffset: { width: 0, height: 1 },
    shadowOpacity: 0.2,
    shadowRadius: 2,
    elevation: 3,
  },
}));
