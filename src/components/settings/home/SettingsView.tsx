/** The settings home of a phone, with the account, the balance, the machines and all settings pages. */
import { useEffect } from 'react';
import { DiskPressureDot } from '@/components/machines/disk/DiskPressureDot';
import { machineWithWorstDisk, useWorstDiskPressureLevel } from '@/components/machines/disk/diskPressure';
import { useAddDevice } from '@/components/machines/scan/useAddDevice';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import {
  SETTINGS_DESTINATIONS,
  type SettingsDestinationId,
} from '@/components/navigation/settingsDestinations';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { hostedMachinesEnabled } from '@/config/editionFeatures';
import {
  hostedConsoleLinkAllowed,
  isRouteHiddenOnStorefront,
  moneySurfaceVisible,
} from '@/config/storefrontPolicy';
import { runAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { canScanCodes } from '@/platform/codeCamera';
import { isOfficialHostedCloud } from '@/sync/server/serverRegion';
import { enginePort } from '@/sync/store/enginePort';
import { openCloudAccountPage } from '@/sync/topUp/cloudAccount';
import { t } from '@/text';
import { AboutSettingsPanel } from '../AboutSettingsPanel';
import { SettingsQuotaCard } from '../account/SettingsQuotaCard';
import { useSettingsQuotaCardProps } from '../account/useSettingsQuotaCardProps';
import { DeveloperGroup } from '../DeveloperGroup';
import { SettingsHeaderCard } from './SettingsHeaderCard';
import { SettingsMachineGroup } from './SettingsMachineGroup';
import { type SettingsFeatureRow, settingsFeatureRows } from './settingsFeatureRows';

/** This text is the same in every language. */
const SCAN_TITLE = '扫码添加设备';
const SCAN_SUBTITLE = '扫电脑或设备上的 Norvo 二维码：登录电脑、给盒子配网、连接新设备';
const FIND_BOX_TITLE = '搜索附近的盒子';
const FIND_BOX_SUBTITLE = '没有二维码时，直接用蓝牙找附近待设置的 Norvo 盒子';

/**
 * The sign-in state is read once here and handed to the header, the machines and the features, so
 * these parts switch together in the same render.
 */
export function SettingsView() {
  const signedIn = useIsSignedIn();
  const quota = useSettingsQuotaCardProps();
  // Runs once after the first render. The machine group compares its machines with the local ID,
  // so the request for that ID is made as soon as this screen opens.
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  return (
    <ItemList testID="screen-settings-home">
      <SettingsHeaderCard signedIn={signedIn} />
      <SettingsQuotaCard {...quota} />
      <AddDeviceGroup />
      <SettingsMachineGroup signedIn={signedIn} />
      <FeatureGroup signedIn={signedIn} />
      <DeveloperGroup />
      <AboutSettingsPanel />
    </ItemList>
  );
}

/**
 * Offers one way to add a device, scanning where the app can read codes and the connect dialog's
 * handler otherwise, and below it the search for a box if that page is offered.
 */
function AddDeviceGroup() {
  // One hook supplies both handlers and the view that belongs to them. The view has to be rendered
  // as well, and stands outside the ItemGroup so as not to become one of its rows.
  const device = useAddDevice();
  return (
    <>
      <ItemGroup>
        {canScanCodes() ? (
          <Item
            title={SCAN_TITLE}
            subtitle={SCAN_SUBTITLE}
            icon={<RowIcon name="scan-outline" />}
            onPress={device.scan}
            testID="settings-home-scan"
          />
        ) : (
          <Item
            title={t('i18nSession.connectComputer')}
            icon={<RowIcon name="desktop-outline" />}
            onPress={device.open}
            testID="settings-home-connect"
          />
        )}
        {isOffered('orlet-setup') && (
          <Item
            title={FIND_BOX_TITLE}
            subtitle={FIND_BOX_SUBTITLE}
            icon={<RowIcon name="bluetooth" />}
            onPress={() => navigateToSettings('orlet-setup')}
            testID="settings-orlet-setup"
          />
        )}
      </ItemGroup>
      {device.view}
    </>
  );
}

/**
 * Gathers the conditions and leaves the choice and order of rows to settingsFeatureRows, so a new
 * row is added there. Only what a row does when pressed, and the disk dot, is decided in this
 * file.
 */
function FeatureGroup({ signedIn }: { signedIn: boolean }) {
  const diskLevel = useWorstDiskPressureLevel();
  // Edition, store and platform are asked here and passed as plain values, which keeps the
  // function that builds the rows free of these lookups.
  const rows = settingsFeatureRows({
    signedIn,
    officialCloud: isOfficialHostedCloud(),
    consoleLinkAllowed: hostedConsoleLinkAllowed(),
    hostedMachines: hostedMachinesEnabled(),
    billed: moneySurfaceVisible(),
    phoneUse: hasEmbeddedAndroidDaemon(),
    isOffered,
  });
  // The dot appears on the storage row alone, and only while the worst level is something other
  // than 'ok'. The chevron stays beside it, since the row still leads to a page.
  return (
    <ItemGroup title={t('settings.features')} testID="settings-features">
      {rows.map(({ id, icon, title, subtitle }) => (
        <Item
          key={id}
          title={title}
          subtitle={subtitle}
          icon={<RowIcon name={icon} />}
          rightElement={id === 'storage' && diskLevel !== 'ok' && <DiskPressureDot level={diskLevel} />}
          chevronBesideRightElement
          onPress={() => openFeature(id)}
          testID={`settings-row-${id}`}
        />
      ))}
    </ItemGroup>
  );
}

/**
 * Judges a page by its route, so the rows here follow the same policy as the route itself. The
 * parameter excludes 'cloud-account', which has no entry among the destinations and would fail at
 * the lookup.
 */
function isOffered(id: SettingsDestinationId): boolean {
  return !isRouteHiddenOnStorefront(SETTINGS_DESTINATIONS[id].path);
}

/**
 * The cloud account has to be handled first, because it opens through an action and is not a
 * destination that navigateToSettings accepts. The machine with the worst disk is looked up at the
 * press, not at render, so storage opens for the one that is worst at that moment. Other pages get
 * no machine.
 */
function openFeature(id: SettingsFeatureRow['id']): void {
  if (id === 'cloud-account') void runAction(openCloudAccountPage);
  // The dot beside the row may belong to another machine than the chosen one.
  else navigateToSettings(id, { machineId: id === 'storage' ? machineWithWorstDisk() : undefined });
}
