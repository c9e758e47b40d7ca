/*
 * Lists the switches for experiments, inactive sessions and the session wizard, each of which
 * reads and writes its account setting through SettingSwitch, so that the screen holds no state
 * and has nothing to save.
 */
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { t } from '@/text';
import { SettingSwitch } from './SettingSwitch';

/**
 * The experiments and wizard rows describe both states, as they pass subtitleWhenOff as well. The
 * row for inactive sessions passes only a subtitle, which therefore stays in place when its switch
 * is off.
 */
export function FeaturesSettingsScreen() {
  return (
    <ItemList testID="screen-settings-features">
      <ItemGroup
        title={t('settingsFeatures.experiments')}
        footer={t('settingsFeatures.experimentsDescription')}
      >
        <SettingSwitch
          setting="experiments"
          title={t('settingsFeatures.experimentalFeatures')}
          subtitle={t('settingsFeatures.experimentalFeaturesEnabled')}
          subtitleWhenOff={t('settingsFeatures.experimentalFeaturesDisabled')}
          icon="flask-outline"
        />
        <SettingSwitch
          setting="hideInactiveSessions"
          title={t('settingsFeatures.hideInactiveSessions')}
          subtitle={t('settingsFeatures.hideInactiveSessionsSubtitle')}
          icon="eye-off-outline"
        />
        <SettingSwitch
          setting="useEnhancedSessionWizard"
          title={t('settingsFeatures.enhancedSessionWizard')}
          subtitle={t('settingsFeatures.enhancedSessionWizardEnabled')}
          subtitleWhenOff={t('settingsFeatures.enhancedSessionWizardDisabled')}
          icon="sparkles-outline"
        />
      </ItemGroup>
    </ItemList>
  );
}
