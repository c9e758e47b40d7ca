/**
 * Pairs devices such as a watch, which then act for the user, by the code that they show. Paired devices can
 * be removed.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { forgetUnpairedDevice } from '@/companion/companionDevices';
import {
  approvePairingCode,
  type CompanionDevice,
  companionKindLabel,
  listCompanionDevices,
  normalizePairingCode,
  revokeCompanionDevice,
} from '@/companion/companionDevicesApi';
import { companionStore } from '@/companion/companionStore';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { CATALOGUE_ICON_SIZE, CatalogueRow } from '@/components/ui/CatalogueRow';
import { TextField } from '@/components/ui/FormField';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { runAction, useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useServerUrl } from '@/hooks/useServerUrl';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { authedFetch } from '@/sync/api/authedFetch';
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import { PresentationFailure } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { SignInNotice } from '../SignInNotice';

/** Six digits with a space between them. */
const CODE_MAX_LENGTH = 7;
const CODE_EXAMPLE = '123 456';

export function CompanionDevicesScreen() {
  const signedIn = useIsSignedIn();
  return (
    <SettingsPage
      title={t('i18nSettings.companionDevices')}
      subtitle={t('i18nSettings.pairAndUnpairBroochesWatchesAndOtherCompanionDevices')}
      testID="screen-settings-companions"
    >
      {signedIn ? <CompanionDevices /> : <SignInNotice />}
    </SettingsPage>
  );
}

function CompanionDevices() {
  const serverUrl = useServerUrl();
  const { data, error, loading, reload } = useKeyedLoad(serverUrl, (url) =>
    listCompanionDevices(authedFetch, url),
  );
  return (
    <>
      <PairingSection serverUrl={serverUrl} reload={reload} />
      <SettingsSection
        title={data ? t('i18nSettings.pairedCount', { count: data.length }) : t('i18nSettings.paired')}
      >
        {error !== null && (
          <LoadErrorState
            error={error}
            humanMessage={error instanceof PresentationFailure ? error.message : undefined}
            variant="banner"
            onRetry={reload}
            retrying={loading}
          />
        )}
        {!data && !error && <ActivityIndicator />}
        {data?.length === 0 && <Text style={styles.hint}>{t('i18nSettings.noPairedDevicesYet')}</Text>}
        {data?.map((device) => (
          <DeviceCard key={device.id} device={device} serverUrl={serverUrl} onUnpaired={reload} />
        ))}
      </SettingsSection>
    </>
  );
}

function PairingSection({ serverUrl, reload }: { serverUrl: string; reload: () => Promise<void> }) {
  const [code, setCode] = useState('');
  const { run, busy } = useAction();
  const canPair = !busy && normalizePairingCode(code) !== null;
  const pair = async () => {
    await run(() => approvePairingCode(authedFetch, serverUrl, code), {
      failureTitle: t('i18nSettings.pairingFailed'),
      onDone: ({ name }) => {
        setCode('');
        Modal.alert(t('i18nSettings.paired'), t('i18nSettings.pairedName', { name }));
      },
    });
    // After a failure too, since the device may have been paired all the same.
    await reload();
  };
  return (
    <SettingsSection title={t('i18nSettings.pairANewDevice')}>
      <Text style={styles.hint}>{t('i18nSettings.enterTheSixDigitPairingShownOnTheDevice')}</Text>
      <View style={styles.pairing}>
        <TextField
          accessibilityLabel={t('i18nSettings.enterTheSixDigitPairingShownOnTheDevice')}
          value={code}
          onChangeText={setCode}
          onSubmitEditing={canPair ? pair : undefined}
          placeholder={CODE_EXAMPLE}
          keyboardType="number-pad"
          maxLength={CODE_MAX_LENGTH}
          autoComplete="off"
          containerStyle={styles.code}
          testID="companion-code"
        />
        <Button
          label={busy ? t('i18nSettings.pairing') : t('i18nSettings.approveConnection')}
          size="compact"
          disabled={!canPair}
          onPress={() => void pair()}
          testID="companion-pair"
        />
      </View>
    </SettingsSection>
  );
}

function DeviceCard({
  device,
  serverUrl,
  onUnpaired,
}: {
  device: CompanionDevice;
  serverUrl: string;
  onUnpaired: () => Promise<void>;
}) {
  const { colors } = useUnistyles().theme;
  const { id, kind, name, lastSeenAt } = device;

  const unpair = async () => {
    const isSure = await Modal.confirm(
      t('i18nSettings.unpairDevice'),
      t('i18nSettings.unpairName', { name }),
      { confirmText: t('i18nSettings.unpair'), destructive: true },
    );
    if (!isSure) return;
    await runAction(() => revokeCompanionDevice(authedFetch, serverUrl, id), {
      failureTitle: t('i18nSettings.couldNotUnpair'),
      onDone: () => {
        forgetUnpairedDevice(companionStore(), serverUrl, device);
        return onUnpaired();
      },
    });
  };
  const lastSeen = lastSeenAt ? formatTimeOrMoment(lastSeenAt) : t('i18nSettings.never');
  return (
    <Surface tone="grouped" padding={0} testID="companion-device">
      <CatalogueRow
        icon={
          <View style={styles.tile}>
            <Icon
              name={kind === 'apple-watch' ? 'watch-outline' : 'happy-outline'}
              size={ui.space[5]}
              color={colors.textSecondary}
            />
          </View>
        }
        name={name}
        text={`${companionKindLabel(kind)} · ${t('i18nSettings.lastSeen', { time: lastSeen })}`}
        end={
          <Button
            label={t('i18nSettings.unpair')}
            accessibilityLabel={t('common.labelled', { label: t('i18nSettings.unpair'), value: name })}
            variant="secondary"
            size="compact"
            style={styles.unpair}
            textStyle={styles.unpairLabel}
            onPress={() => void unpair()}
            testID="companion-unpair"
          />
        }
      />
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  unpair: { borderColor: 'transparent', backgroundColor: theme.colors.surfaceHighest },
  unpairLabel: { color: theme.colors.ink.warningCritical },
  pairing: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[3] },
  code: { flexGrow: 1, flexBasis: 140, maxWidth: 240 },
  tile: {
    width: CATALOGUE_ICON_SIZE,
    height: CATALOGUE_ICON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
  },
}));
