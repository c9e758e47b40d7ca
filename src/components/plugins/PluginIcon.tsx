import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Picture } from '@/components/media/Picture';
import { Icon } from '@/components/ui/icons/Icon';
import { askedIcon } from '@/components/ui/icons/isIconName';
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

/** A plugin's picture, else its glyph on a tile of its colour. */
export function PluginIcon({ plugin, size, radius }: PluginIconProps) {
  const { icon, color, iconUrl } = plugin;
  const [failedUrl, setFailedUrl] = useState<string>();
  const picture = iconUrl !== failedUrl && iconUrl;
  return (
    <View
      style={[
        styles.tile,
        { width: size, height: size, borderRadius: radius ?? Math.round(size * RADIUS_SHARE) },
        !picture && { backgroundColor: `${color}${TINT_ALPHA}` },
      ]}
    >
      {picture ? (
        <Picture uri={picture} fit="cover" onError={() => setFailedUrl(picture)} />
      ) : (
        <Icon name={askedIcon(icon, 'cube-outline')} size={Math.round(size * GLYPH_SHARE)} color={color} />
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
}));
