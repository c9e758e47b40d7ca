/**
 * The developer menu: information about the running app, debug switches, maintenance, and links to demos.
 */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Switch } from '@/components/ui/Switch';
import { manifestFields } from '@/config/manifestExtra';
import { runningManifest } from '@/platform/appManifest';
import { systemName } from '@/platform/deviceName';
import { runningBundle } from '@/platform/runningBundle';
import { engine } from '@/sync/engine/lazySync';
import { getServerUrl } from '@/sync/server/serverConfig';
import { useLocalSettingMutable, useSocketStatus } from '@/sync/store/settingsHooks';
import { trimmedField } from '@/utils/trimmedField';
import { devColors } from '../devColors';
import { handleEditServerUrl, showServerChangeNotice } from './handleEditServerUrl';
import { logRequests } from './logRequests';
import { clearCachedData, resetAppState, resetChangelog, testCrash } from './maintenanceActions';
import { devMenuEntries } from './menuEntries';
import { SocketStatusIndicator } from './SocketStatusIndicator';
import { socketStatusSubtitle } from './socketStatusText';

const ICON_SIZE = 28;

/**
 * The key and test ID of a demo row both come from its path: '/dev/device-info' loses its leading
 * slash and then has its first remaining slash replaced, which gives 'dev-device-info'. A deeper
 * path would keep its later slashes. Actions that return a promise are started with `void`, so a
 * press doesn't wait for them, while `resetChangelog` is synchronous and is passed as it is.
 */
export function DevScreen() {
  // Passed on to `resetAppState`, which runs it only once the user has confirmed.
  const { logout } = useAuth();
  // The subtitle of the socket row measures its age with the clock at render time. A text such as
  // "Connected 10s ago" therefore stays as it is until this component renders again.
  const socket = useSocketStatus();
  // Runs once per mount. The pending flag lives in the module of `handleEditServerUrl`, not in
  // React state, so it outlasts the remount that a change of server causes, and the new instance
  // of this screen shows the notice. On an ordinary mount the flag is false and nothing appears.
  // The function returns nothing, so it can serve as the effect directly, without a cleanup.
  useEffect(showServerChangeNotice, []);
  return (
    <ItemList testID="screen-dev">
      <AppInformation />
      <DebugOptions />

      <ItemGroup title="Component Demos">
        {devMenuEntries.map(({ title, subtitle, icon, color, path }) => (
          <Item
            key={path}
            title={title}
            subtitle={subtitle}
            icon={<MenuIcon name={icon} color={color} />}
            onPress={() => router.push(path)}
            testID={path.slice(1).replace('/', '-')}
          />
        ))}
      </ItemGroup>

      <ItemGroup title="Test Features" footer="These actions may affect app stability">
        <Item
          title="Test Crash"
          subtitle="Trigger a test crash"
          icon={<MenuIcon name="warning-outline" color={devColors.red} />}
          destructive
          onPress={() => void testCrash()}
        />
        <Item
          title="Clear Cache"
          subtitle="Remove all cached data"
          icon={<MenuIcon name="trash-outline" color={devColors.orange} />}
          onPress={() => void clearCachedData()}
        />
        <Item
          title="Reset Changelog"
          subtitle="Show 'What's New' banner again"
          icon={<MenuIcon name="sparkles-outline" />}
          onPress={resetChangelog}
        />
        <Item
          title="Reset App State"
          subtitle="Clear all user data and preferences"
          icon={<MenuIcon name="refresh-outline" color={devColors.red} />}
          destructive
          onPress={() => void resetAppState(logout)}
        />
      </ItemGroup>

      <ItemGroup title="System">
        <Item
          title="Expo Constants"
          subtitle="App configuration, manifests and system constants"
          icon={<MenuIcon name="information-circle-outline" />}
          onPress={() => router.push('/dev/app-constants')}
          testID="dev-app-constants"
        />
      </ItemGroup>

      <ItemGroup title="Network">
        <Item
          title="API Endpoint"
          detail={getServerUrl()}
          icon={<MenuIcon name="globe-outline" />}
          onPress={() => void handleEditServerUrl()}
          testID="dev-server"
        />
        <Item
          title="Socket.IO Status"
          subtitle={socketStatusSubtitle(socket)}
          icon={<MenuIcon name="pulse-outline" />}
          rightElement={<SocketStatusIndicator />}
        />
      </ItemGroup>
    </ItemList>
  );
}

/**
 * All values are read while rendering. Missing fields fall back to fixed texts, so a version of
 * 1.0.0 can also mean that the manifest has none.
 */
function AppInformation() {
  // Both flags matter for the anonymous ID: it is looked up only for a signed-in account outside
  // local mode. The engine is asked for only if it is already loaded, so opening this menu doesn't
  // start it, and the row has no detail until a render finds one.
  const { isAuthenticated, isLocalMode } = useAuth();
  const manifest = manifestFields(runningManifest());
  // Identifies one run of the app against a server.
  const anonymousId = isAuthenticated && !isLocalMode ? engine.loaded()?.sync.encryption.anonID : undefined;
  return (
    <ItemGroup title="App Information">
      <Item
        title="Version"
        detail={trimmedField(manifest, 'version') ?? '1.0.0'}
        icon={<MenuIcon name="information-circle-outline" />}
      />
      <Item
        title="Build Number"
        detail={runningBundle.packageBuild ?? 'N/A'}
        icon={<MenuIcon name="hammer-outline" />}
      />
      <Item
        title="SDK Version"
        detail={trimmedField(manifest, 'sdkVersion') ?? 'Unknown'}
        icon={<MenuIcon name="code-slash-outline" />}
      />
      <Item title="Platform" detail={systemName()} icon={<MenuIcon name="hardware-chip-outline" />} />
      <Item
        title="Anonymous ID"
        detail={anonymousId}
        icon={<MenuIcon name="finger-print-outline" />}
        testID="dev-anonymous-id"
      />
    </ItemGroup>
  );
}

/**
 * The two switches differ in lifetime. Debug mode is kept in the local settings, whereas verbose
 * logging is state of this component, so it starts switched off on each mount and ends when the
 * component unmounts.
 */
function DebugOptions() {
  const [isDebugMode, setDebugMode] = useLocalSettingMutable('debugMode');
  const [isVerbose, setVerbose] = useState(false);
  // `logRequests` returns its stop function, which becomes the cleanup of the effect. Turning the
  // switch off or unmounting thus puts the previous `fetch` back and removes the transport
  // observer. The dependency keeps other renders from stopping and restarting the logging.
  useEffect(() => (isVerbose ? logRequests() : undefined), [isVerbose]);
  return (
    <ItemGroup title="Debug Options">
      <Item
        title="Debug Mode"
        icon={<MenuIcon name="bug-outline" />}
        rightElement={<Switch value={isDebugMode} onValueChange={setDebugMode} testID="dev-debug-mode" />}
      />
      <Item
        title="Verbose Logging"
        subtitle="Log all network requests and responses"
        icon={<MenuIcon name="terminal-outline" />}
        rightElement={<Switch value={isVerbose} onValueChange={setVerbose} testID="dev-verbose" />}
      />
      <Item
        title="View Logs"
        icon={<MenuIcon name="document-text-outline" />}
        onPress={() => router.push('/dev/logs')}
        testID="dev-logs"
      />
    </ItemGroup>
  );
}

/**
 * The default colour also applies when a caller passes `undefined`, which is how menu entries
 * without a colour turn blue.
 */
function MenuIcon({ name, color = devColors.blue }: { name: IconName; color?: string }) {
  return <Icon name={name} size={ICON_SIZE} color={color} />;
}
