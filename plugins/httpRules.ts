/**
 * Where Android lets the app use plain HTTP, which it refuses by default even to the phone's own address, from which its
 * players read streamed files. Debug builds may use it everywhere, because their scripts come from a nearby computer.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { AndroidConfig, type ConfigPlugin, withAndroidManifest, withDangerousMod } from 'expo/config-plugins';

const FILE = 'network_security_config';

const rules = (isEverywhere: boolean) => `<?xml version="1.0" encoding="utf-8"?>
<network-security-config>
  <base-config cleartextTrafficPermitted="${isEverywhere}" />
  <domain-config cleartextTrafficPermitted="true">
    <domain>127.0.0.1</domain>
  </domain-config>
</network-security-config>
`;

export const withHttpRules: ConfigPlugin<{ isEverywhere: boolean }> = (config, { isEverywhere }) => {
  const named = withAndroidManifest(config, (manifest) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    application.$['android:networkSecurityConfig'] = `@xml/${FILE}`;
    return manifest;
  });
  return withDangerousMod(named, [
    'android',
    (project) => {
      for (const build of ['main', 'debug', 'debugOptimized']) {
        const folder = join(project.modRequest.platformProjectRoot, 'app/src', build, 'res/xml');
        mkdirSync(folder, { recursive: true });
        writeFileSync(join(folder, `${FILE}.xml`), rules(isEverywhere || build !== 'main'));
      }
      return project;
    },
  ]);
};
