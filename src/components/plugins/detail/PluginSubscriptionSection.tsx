/** The vendor's subscription that the machine's agents share: its connection, and what it is used for. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Section } from '@/components/ui/SectionHeading';
import { StatusDot } from '@/components/ui/StatusDot';
import { FailureText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import {
  type HostPlugin,
  hostPluginAuthMode,
  hostPluginConnectRecommendation,
} from '@/sync/hostPlugins/hostPlugin';
import { subscriptionView } from '@/sync/hostPlugins/subscriptionView';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CONNECTION_COLORS } from '../PluginAuthStatusRow';
import { CompressionModelPicker } from './CompressionModelPicker';
import { pluginSectionStyles } from './PluginSection';
import type { PluginActions } from './usePluginActions';
import { type PluginSubscription, usePluginSubscription } from './usePluginSubscription';

const DOT_SIZE = 8;

export function PluginSubscriptionSection({
  machineId,
  plugin,
  vendor,
  actions,
}: {
  machineId: string | undefined;
  plugin: HostPlugin;
  vendor: string;
  actions: PluginActions;
}) {
  const { colors } = useUnistyles().theme;
  const subscription = usePluginSubscription(machineId, plugin, vendor);
  const { status, isChanging, isTesting, compression, image } = subscription;
  const { tone, title, hint, isError, action } = subscriptionView(vendor, status, hostPluginAuthMode(plugin));
  const guide = () => {
    const recommendation = hostPluginConnectRecommendation(plugin);
    if (recommendation) actions.start(recommendation);
  };
  const press = { connect: subscription.connect, disconnect: subscription.disconnect, guided: guide };
  const variant = action.kind === 'disconnect' ? 'secondary' : 'primary';

  return (
    <Section title={t('i18nOther.subscriptionConnection')}>
      <Surface
        tone="grouped"
        border
        style={pluginSectionStyles.card}
        testID={`plugin-subscription-${plugin.id}`}
      >
        <View style={styles.words}>
          <View style={styles.title}>
            <StatusDot
              size={DOT_SIZE}
              color={tone === 'unknown' ? colors.textSecondary : CONNECTION_COLORS[tone]}
            />
            <Text style={[pluginSectionStyles.strong, styles.fits]}>{title}</Text>
          </View>
          {isError ? <FailureText>{hint}</FailureText> : <Text style={pluginSectionStyles.note}>{hint}</Text>}
        </View>
        <View style={pluginSectionStyles.buttons}>
          <Button
            label={action.label}
            leading={
              action.kind === 'guided' && (
                <Icon name="chatbubbles-outline" size={16} color={buttonLook(colors, variant).label} />
              )
            }
            variant={variant}
            size="compact"
            disabled={!machineId || action.disabled || isTesting}
            loading={isChanging}
            onPress={press[action.kind]}
            testID={`plugin-subscription-${action.kind}-${plugin.id}`}
          />
          <Button
            label={t('i18nOther.testConnection')}
            variant="secondary"
            size="compact"
            disabled={!machineId || isChanging}
            loading={isTesting}
            onPress={subscription.test}
            testID={`plugin-subscription-test-${plugin.id}`}
          />
        </View>
        {status?.connected && compression && (
          <>
            <View style={pluginSectionStyles.divider} />
            <CompressionModelPicker choice={compression} subscription={subscription} />
          </>
        )}
        {status?.connected && image && (
          <>
            <View style={pluginSectionStyles.divider} />
            <ImageGeneration machineId={machineId} subscription={subscription} />
          </>
        )}
      </Surface>
    </Section>
  );
}

function ImageGeneration({
  machineId,
  subscription: { image, isImageDefault },
}: {
  machineId: string | undefined;
  subscription: PluginSubscription;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.words}>
      <Text style={pluginSectionStyles.strong}>{t('i18nOther.imageGeneration')}</Text>
      <Text style={pluginSectionStyles.note}>
        {image?.model
          ? t('i18nOther.subscriptionImageModel', { model: image.model })
          : t('i18nOther.subscriptionImageHint')}
      </Text>
      <PlainPressable
        role="link"
        hitSlop={ui.space[2]}
        onPress={() => navigateToSettings('profiles', { machineId })}
        style={styles.image}
        testID="plugin-image-backend-link"
      >
        <Text style={styles.link}>
          {t(isImageDefault ? 'i18nOther.defaultImageCurrent' : 'i18nOther.defaultImageChoose')}
        </Text>
        <Icon
          name={isImageDefault ? 'checkmark-circle' : 'chevron-forward'}
          size={16}
          color={colors.textLink}
        />
      </PlainPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  words: { gap: ui.space[1] },
  title: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  fits: { flexShrink: 1 },
  image: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    marginTop: ui.space[1],
  },
  link: { ...ui.type.bodySmall, color: theme.colors.ink.textLink },
}));
