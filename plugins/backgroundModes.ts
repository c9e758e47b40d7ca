/**
 * What iOS lets the app do in the background. A library that only Android uses asks for more, which the store would
 * want to have explained.
 */
import { type ConfigPlugin, withInfoPlist } from 'expo/config-plugins';

export const withBackgroundModes: ConfigPlugin<string[]> = (config, modes) =>
  withInfoPlist(config, (file) => {
    file.modResults.UIBackgroundModes = modes;
    return file;
  });
