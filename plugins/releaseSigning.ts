/**
 * Signs Android's release builds with the key that the environment names. Gradle reads it while it builds, so neither the
 * key nor its password gets into the project. Without a key, the builds are signed for development, which no store takes.
 */
import { type ConfigPlugin, withAppBuildGradle } from 'expo/config-plugins';

const KEY_FROM_SETTINGS = `
        if (System.getenv('NORVO_ANDROID_KEYSTORE')) {
            release {
                storeFile rootDir.toPath().resolveSibling(System.getenv('NORVO_ANDROID_KEYSTORE')).toFile()
                storePassword System.getenv('NORVO_ANDROID_KEYSTORE_PASSWORD')
                keyAlias System.getenv('NORVO_ANDROID_KEY_ALIAS')
                keyPassword System.getenv('NORVO_ANDROID_KEYSTORE_PASSWORD')
            }
        }`;
const CHOICE = "signingConfigs.findByName('release') ?: signingConfigs.debug";

export const withReleaseSigning: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (file) => {
    file.modResults.contents = signReleases(file.modResults.contents);
    return file;
  });

/** Changes nothing where it has been before, since the plugin may run again on the same project. */
export function signReleases(script: string): string {
  if (script.includes(CHOICE)) return script;
  const signed = script
    .replace(/^ {4}signingConfigs \{$/m, (found) => found + KEY_FROM_SETTINGS)
    .replace(
      /(^ {4}buildTypes \{$[\s\S]*^ {8}release \{$[\s\S]*?signingConfig )signingConfigs\.debug$/m,
      `$1${CHOICE}`,
    );
  if (!signed.includes(KEY_FROM_SETTINGS) || !signed.includes(CHOICE)) {
    throw new Error("Android's build script has no place for the release's key");
  }
  return signed;
}
