import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { PillBadge } from '@/components/ui/PillBadge';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import type { HookDeclaration, HookPoint } from '@/sync/hostPlugins/hookPoints';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { hookEventDescription, hookHandlerLabel } from './hookGroups';

export function HookPointCard({ event, blockable, emitted, hooks }: HookPoint) {
  const { isCompact } = useContentWidth();
  const description = hookEventDescription(event);
  return (
    <Surface tone="muted" border style={styles.card} testID={`hook-point-${event}`}>
      <View style={isCompact ? styles.stacked : styles.line}>
        <Text accessibilityRole="header" aria-level={3} style={styles.event}>
          {event}
        </Text>
        <View style={styles.badges}>
          {hooks.length > 0 ? (
            <PillBadge tone="accent" label={t('settingsHooks.badge.pluginCount', { count: hooks.length })} />
          ) : (
            <PillBadge tone="muted" label={t('settingsHooks.badge.notDeclared')} />
          )}
          {blockable && <PillBadge label={t('settingsHooks.badge.blockable')} />}
          {!emitted && <PillBadge tone="muted" label={t('settingsHooks.badge.notEmittedYet')} />}
        </View>
      </View>
      {description && <Text style={styles.caption}>{description}</Text>}
      {hooks.length > 0 && (
        <View style={styles.declarations}>
          {hooks.map((hook, index) => (
            // A plugin may declare several hooks for one hook point.
            <HookDeclarationRow key={index} {...hook} />
          ))}
        </View>
      )}
    </Surface>
  );
}

function HookDeclarationRow({
  pluginId,
  pluginName,
  pluginEnabled,
  handlerType,
  matcher,
  handlerDetail,
}: HookDeclaration) {
  const { isCompact } = useContentWidth();
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View
      role="group"
      aria-disabled={!pluginEnabled}
      style={[styles.declaration, !pluginEnabled && styles.disabled]}
      testID={`hook-declaration-${pluginId}`}
    >
      <View style={isCompact ? styles.stacked : styles.line}>
        <View style={styles.plugin}>
          <Icon name="extension-puzzle-outline" size={16} color={textSecondary} />
          <Text numberOfLines={1} style={styles.pluginName}>
            {pluginName || pluginId}
          </Text>
        </View>
        <View style={styles.badges}>
          {!!handlerType && <PillBadge label={hookHandlerLabel(handlerType)} />}
          {!!matcher && (
            <PillBadge wraps tone="muted" label={t('settingsHooks.badge.matcher', { matcher })} />
          )}
          {!pluginEnabled && <PillBadge tone="muted" label={t('settingsHooks.badge.pluginDisabled')} />}
        </View>
      </View>
      {!!handlerDetail && (
        <Text numberOfLines={2} style={styles.detail}>
          {handlerDetail}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[2] },
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[2],
  },
  stacked: { gap: ui.space[2] },
  event: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text, flexShrink: 1, minWidth: 0 },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[1], flexShrink: 1 },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
  declarations: {
    gap: ui.space[3],
    marginTop: ui.space[1],
    paddingTop: ui.space[3],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  declaration: { gap: ui.space[1] },
  disabled: { opacity: 0.55 },
  plugin: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], flexShrink: 1 },
  pluginName: { ...ui.type.secondary, color: theme.colors.text, flexShrink: 1 },
  detail: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
