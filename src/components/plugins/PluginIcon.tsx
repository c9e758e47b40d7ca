import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Picture } from '@/components/media/Picture';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { useIconPicture } from '@/hooks/useIconPicture';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';

const RADIUS_SHARE = 0.26;
const GLYPH_SHARE = 0.52;
/** The alpha with which a tile takes on the plugin's colour. */
const TINT_ALPHA = '20';

export type PluginIconProps = {
  plugin: Pick<HostPlugin, 'icon' | 'color' | 'iconUrl'>;
  size: number;
  radius?: number;
};

/** A plugin's image, and until it has loaded a glyph on a tile of the plugin's colour. */
export function PluginIcon({ plugin, size, radius }: PluginIconProps) {
  const { icon, color, iconUrl } = plugin;
  const { picture, isThere, onLoad, onError } = useIconPicture(iconUrl);
  return (
    <View
      style={[
        styles.tile,
        { width: size, height: size, borderRadius: radius ?? Math.round(size * RADIUS_SHARE) },
        !isThere && { backgroundColor: `${color}${TINT_ALPHA}` },
      ]}
    >
      {picture && (
        <View style={[styles.picture, !isThere && styles.coming]}>
          <Picture uri={picture} fit="cover" onSize={onLoad} onError={onError} />
        </View>
      )}
      {!isThere && (
        <Icon name={namedIcon(icon, 'cube-outline')} size={Math.round(size * GLYPH_SHARE)} color={color} />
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
    backgroundColor: theme.colors.surfaceHigh,
  },
  picture: { position: 'absolute', width: '100%', height: '100%' },
  coming: { opacity: 0 },
}));
