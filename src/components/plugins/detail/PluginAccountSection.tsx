/** Whether the plugin's account is connected, and the ways to connect it. */
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { Icon } from '@/components/ui/icons/Icon';
import { Section } from '@/components/ui/SectionHeading';
import { Surface } from '@/components/ui/Surface';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal/modalManager';
import {
  type HostPlugin,
  hostPluginAuthCommand,
  hostPluginAuthMode,
  hostPluginConnectRecommendation,
} from '@/sync/hostPlugins/hostPlugin';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { PluginAuthStatusRow } from '../PluginAuthStatusRow';
import { usePluginAuth } from '../usePluginAuth';
import { pluginSectionStyles as styles } from './PluginSection';
import type { PluginActions } from './usePluginActions';

export function PluginAccountSection({
  machineId,
  plugin,
  actions,
}: {
  machineId: string | undefined;
  plugin: HostPlugin;
  actions: PluginActions;
}) {
  const { id, enabled } = plugin;
  const { colors } = useUnistyles().theme;
  const { auth, checkAgain, signIn } = usePluginAuth(machineId, plugin, true);
  const signingIn = useAction();
  const isGuided = hostPluginAuthMode(plugin) === 'agent';
  const isChecking = auth.state === 'checking';

  const connect = () => {
    if (isGuided) {
      const recommendation = hostPluginConnectRecommendation(plugin);
      if (recommendation) actions.start(recommendation);
      else Modal.alert(t('skills.pluginAuthFailedTitle'), t('skills.pluginConnectPromptMissing'));
      return;
    }
    const command = hostPluginAuthCommand(plugin) ?? '';
    const unexplained = new PresentationFailure('skills.pluginAuthManualCommand', { command });
    void signingIn.run(() => signIn(unexplained), { failureTitle: t('skills.pluginAuthFailedTitle') });
  };

  return (
    <Section title={t('skills.pluginAuthAction')}>
      <Surface tone="grouped" border style={styles.card} testID={`plugin-auth-status-${id}`}>
        <PluginAuthStatusRow
          auth={auth}
          installed
          enabled={enabled}
          pointColors={{ good: colors.success, missing: colors.warning }}
        />
        <View style={styles.buttons}>
          <Button
            label={t(
              auth.state === 'connected'
                ? 'i18nOther.signInAgain'
                : isGuided
                  ? 'skills.pluginConnectGuided'
                  : 'skills.pluginConnectTerminal',
            )}
            leading={
              <Icon
                name={isGuided ? 'chatbubbles-outline' : 'terminal-outline'}
                size={16}
                color={buttonLook(colors, 'primary').label}
              />
            }
            size="compact"
            disabled={!machineId}
            loading={isChecking || actions.isStarting}
            onPress={connect}
            testID={`plugin-auth-start-${id}`}
          />
          <Button
            label={t('i18nOther.refreshStatus')}
            variant="secondary"
            size="compact"
            disabled={!machineId || isChecking}
            onPress={checkAgain}
            testID={`plugin-auth-refresh-${id}`}
          />
        </View>
      </Surface>
    </Section>
  );
}
