/** The plugin's image, with its suggestions for a first conversation. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Picture } from '@/components/media/Picture';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { HostPlugin, PluginRecommendation } from '@/sync/hostPlugins/hostPlugin';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { PluginActions } from './usePluginActions';

const HEIGHT = 200;
const CHIP_MAX_WIDTH = 430;
const MAX_CHIPS = 3;
const WASH_ALPHA = '22';
const TILE_ALPHA = '40';
/** These colours are legible on any image, whatever the theme. */
const CHIP_TEXT = '#FFFFFF';
const CHIP_GROUND = 'rgba(0,0,0,0.55)';
const CHIP_GROUND_ACTIVE = 'rgba(0,0,0,0.72)';

type PluginBannerProps = { plugin: HostPlugin; actions: PluginActions };

export function PluginBanner({ plugin, actions }: PluginBannerProps) {
  const { color, bannerUrl, recommendations } = plugin;
  const [failedUrl, setFailedUrl] = useState<string>();
  return (
    <View style={styles.banner}>
      <View style={[StyleSheet.absoluteFill, { backgroundColor: `${color}${WASH_ALPHA}` }]} />
      {bannerUrl && bannerUrl !== failedUrl && (
        <View style={StyleSheet.absoluteFill}>
          <Picture uri={bannerUrl} fit="cover" onError={() => setFailedUrl(bannerUrl)} />
        </View>
      )}
      <View style={styles.chips}>
        {recommendations.slice(0, MAX_CHIPS).map((recommendation) => (
          <RecommendationChip
            key={recommendation.id}
            plugin={plugin}
            recommendation={recommendation}
            actions={actions}
          />
        ))}
      </View>
    </View>
  );
}

function RecommendationChip({
  plugin: { name, icon, color },
  recommendation,
  actions,
}: PluginBannerProps & { recommendation: PluginRecommendation }) {
  const { id, title } = recommendation;
  const isStarting = actions.isStartingThis(id);
  return (
    <PlainPressable
      disabled={actions.isStarting}
      onPress={() => actions.start(recommendation)}
      pressedStyle={styles.chipActive}
      style={[styles.chip, isStarting && styles.chipActive]}
      testID={`plugin-rec-${id}`}
    >
      <View style={[styles.tile, { backgroundColor: `${color}${TILE_ALPHA}` }]}>
        <Icon name={namedIcon(icon, 'cube-outline')} size={12} color={CHIP_TEXT} />
      </View>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <Text numberOfLines={1} style={styles.title}>
        {isStarting ? t('skills.pluginRecStarting') : title}
      </Text>
      {isStarting ? (
        <ActivityIndicator size="small" color={CHIP_TEXT} />
      ) : (
        <Icon name="arrow-forward" size={16} color={CHIP_TEXT} />
      )}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  banner: {
    height: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    overflow: 'hidden',
    backgroundColor: theme.colors.surfaceHigh,
  },
  chips: { alignItems: 'center', gap: ui.space[2], width: '100%', maxWidth: CHIP_MAX_WIDTH },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    maxWidth: '100%',
    minHeight: ui.control.default,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: CHIP_GROUND,
  },
  // All chips are disabled while one starts its conversation, but only the others are dimmed.
  chipActive: { opacity: 1, backgroundColor: CHIP_GROUND_ACTIVE },
  tile: { width: 20, height: 20, alignItems: 'center', justifyContent: 'center', borderRadius: 5 },
  name: { ...ui.type.label, ...semiBoldText(), flexShrink: 0, maxWidth: '45%', color: CHIP_TEXT },
  title: { ...ui.type.label, flexShrink: 1, color: CHIP_TEXT },
}));
