/** Lets the user choose the server: one of the official clouds, or one of their own. */
import { Stack } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { renderPresentationError } from '@/auth/account/presentationError';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { PillBadge } from '@/components/ui/PillBadge';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { privateDeployment, socialLoginAllowed } from '@/config/editionFeatures';
import { OFFICIAL_CLOUD_URLS, type OfficialRegion } from '@/config/officialClouds';
import { useServerUrl } from '@/hooks/useServerUrl';
import { isUsingCustomServer, isWebDeployment } from '@/sync/server/serverConfig';
import { getOfficialCloudRegion } from '@/sync/server/serverRegion';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { type ServerSelection, useServerSelection } from './useServerSelection';

const REGION_TEXTS = {
  cn: { title: 'server.regionCnTitle', description: 'server.regionCnDescription' },
  global: { title: 'server.regionGlobalTitle', description: 'server.regionGlobalDescription' },
} as const;

export function ServerConfigScreen() {
  const serverUrl = useServerUrl();
  const hasRegions = !privateDeployment() && !isWebDeployment();
  return (
    <ScreenScroll keyboard style={styles.page} testID="server-config-screen">
      <Stack.Screen
        options={{ title: t(hasRegions ? 'server.regionAndServer' : 'server.serverConfiguration') }}
      />
      {isWebDeployment() ? (
        <ItemGroup containerStyle={styles.card}>
          <ServerAddress url={serverUrl} testID="server-origin-readonly" />
        </ItemGroup>
      ) : (
        <ServerChoice hasRegions={hasRegions} serverUrl={serverUrl} />
      )}
    </ScreenScroll>
  );
}

function ServerChoice({ hasRegions, serverUrl }: { hasRegions: boolean; serverUrl: string }) {
  const selection = useServerSelection();
  const { tab } = selection;
  const regionInUse = getOfficialCloudRegion(serverUrl);
  return (
    <ItemGroup footer={t('server.advancedFeatureFooter')} containerStyle={styles.card}>
      <View style={styles.choice}>
        {hasRegions && (
          <View testID="server-region-tabs">
            <FormField label={t('server.regionLabel')}>
              <SegmentedTabs
                items={[
                  { key: 'cn', label: t('server.regionCn') },
                  { key: 'global', label: t('server.regionGlobal') },
                  { key: 'custom', label: t('server.regionCustom') },
                ]}
                active={tab}
                onChange={selection.handleModeChange}
                equalWidth
                testIdPrefix="server-region-tab"
              />
            </FormField>
          </View>
        )}
        {tab === 'custom' ? (
          <CustomServerForm selection={selection} inUse={regionInUse === 'custom' && isUsingCustomServer()} />
        ) : (
          <RegionCard
            region={tab}
            inUse={tab === regionInUse}
            onApply={selection.handleApplyOfficialRegion}
          />
        )}
      </View>
    </ItemGroup>
  );
}

type RegionCardProps = { region: OfficialRegion; inUse: boolean; onApply: (region: OfficialRegion) => void };

function RegionCard({ region, inUse, onApply }: RegionCardProps) {
  const { title, description } = REGION_TEXTS[region];
  return (
    <View style={styles.section} testID={`server-region-card-${region}`}>
      <View style={styles.titleRow}>
        <Text style={styles.title} accessibilityRole="header" aria-level={2}>
          {t(title)}
        </Text>
        {inUse && (
          <PillBadge
            tone="accent"
            label={t('server.activeRegionBadge')}
            testID="server-region-active-badge"
          />
        )}
      </View>
      {/* It names the region's sign-in methods, but this build may support only email. */}
      {socialLoginAllowed() && <Text style={styles.description}>{t(description)}</Text>}
      <FormField label={t('server.currentEndpoint')}>
        <ServerAddress url={OFFICIAL_CLOUD_URLS[region]} />
      </FormField>
      <View style={styles.buttons}>
        <Button
          label={t('server.applyRegion')}
          disabled={inUse}
          onPress={() => onApply(region)}
          focusVisibleRing
          testID={`server-apply-region-${region}`}
        />
      </View>
    </View>
  );
}

function CustomServerForm({ selection, inUse }: { selection: ServerSelection; inUse: boolean }) {
  const { input, error, phase, handleInputChange, handleSave, handleReset } = selection;
  const validating = phase === 'validating';
  return (
    <View style={styles.section} testID="server-custom-form">
      <FormField
        label={t('server.customServerUrlLabel')}
        hint={validating ? t('server.validatingServer') : undefined}
      >
        <TextField
          value={input}
          onChangeText={handleInputChange}
          onSubmitEditing={handleSave}
          submitBehavior="submit"
          blurOnSubmit={false}
          placeholder={t('common.urlPlaceholder')}
          autoCapitalize="none"
          autoCorrect={false}
          keyboardType="url"
          readOnly={validating}
          error={error}
          style={Typography.mono()}
          containerStyle={validating && styles.dimmed}
          testID="server-custom-url-input"
        />
        {error !== null && (
          <FailureText color="textDestructive" style={ui.type.caption}>
            {renderPresentationError(error)}
          </FailureText>
        )}
      </FormField>
      <View style={styles.buttons}>
        <Button
          label={t('server.resetToDefault')}
          variant="secondary"
          size="compact"
          onPress={handleReset}
          focusVisibleRing
          testID="server-reset-default-button"
        />
        <Button
          label={t(validating ? 'server.validating' : 'common.save')}
          size="compact"
          loading={phase !== 'idle'}
          onPress={handleSave}
          focusVisibleRing
          testID="server-save-custom-button"
        />
      </View>
      {inUse && <Text style={styles.note}>{t('server.currentlyUsingCustomServer')}</Text>}
    </View>
  );
}

function ServerAddress({ url, testID }: { url: string; testID?: string }) {
  return (
    <Text style={styles.address} selectable testID={testID}>
      {url}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.groupped.background },
  card: { padding: ui.space[4] },
  choice: { gap: ui.space[5] },
  section: { gap: ui.space[3] },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.heading, ...semiBoldText(), flexShrink: 1 },
  description: { ...ui.type.secondary, color: theme.colors.textSecondary },
  address: { ...ui.type.code, ...Typography.mono() },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: ui.space[2] },
  dimmed: { opacity: 0.5 },
}));
