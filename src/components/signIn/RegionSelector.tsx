import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { regionHint } from '@/auth/account/signInChoices';
import { FormField } from '@/components/ui/FormField';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { Text } from '@/components/ui/Text';
import { privateDeployment, socialLoginAllowed } from '@/config/editionFeatures';
import type { OfficialRegion } from '@/config/officialClouds';
import { useServerUrl } from '@/hooks/useServerUrl';
import { isWebDeployment } from '@/sync/server/serverConfig';
import { getOfficialCloudRegion } from '@/sync/server/serverRegion';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/**
 * Switches between the two official clouds. It is hidden in private deployments, and on web pages, which
 * always use the server that they were loaded from.
 */
export function RegionSelector({ onSelect }: { onSelect: (region: OfficialRegion) => void }) {
  const serverUrl = useServerUrl();
  if (privateDeployment() || isWebDeployment()) return null;
  const region = getOfficialCloudRegion(serverUrl);
  return (
    <View testID="login-region-selector">
      <FormField label={t('i18nAuth.cloudRegionLabel')}>
        <SegmentedTabs
          items={[
            { key: 'cn', label: t('i18nAuth.regionCnShort') },
            { key: 'global', label: t('i18nAuth.regionGlobalShort') },
          ]}
          active={region === 'global' ? 'global' : 'cn'}
          onChange={onSelect}
          equalWidth
          testIdPrefix="login-region"
        />
        {/* The regions differ in their sign-in methods, but this build may support only email. */}
        {(region === 'custom' || socialLoginAllowed()) && (
          <Text style={styles.hint} testID="login-region-hint">
            {regionHint(serverUrl)}
          </Text>
        )}
      </FormField>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
