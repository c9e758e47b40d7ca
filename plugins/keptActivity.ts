/**
 * Android restarts the app's window when a part of the device's configuration changes that the app doesn't say it handles.
 * Every screen then begins anew. React Native lays the texts out again by itself when the font size changes.
 */
import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

/** The second one changes when a keyboard is connected. */
const HANDLED = ['fontScale', 'navigation'];

export const withKeptActivity: ConfigPlugin = (config) =>
  withAndroidManifest(config, (manifest) => {
    const { $: attributes } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    const handled = attributes['android:configChanges']?.split('|') ?? [];
    attributes['android:configChanges'] = [...new Set([...handled, ...HANDLED])].join('|');
    return manifest;
  });
