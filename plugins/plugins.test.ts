/*
 * Checks the texts that the plugins produce, without generating a native project. The native files
 * come from the template inside the installed Expo package, so a template in which a plugin no
 * longer finds its place makes a test fail. The paths are relative, so the tests must run in the
 * folder that holds `node_modules`.
 */
import { execFileSync } from 'node:child_process';
import { expect, test } from 'vitest';
import { keepForGradle, keepForXcode } from './keptSettings';
import { setUpInAppDelegate, setUpInMainApplication } from './liveKitSetup';
import { PERMISSION_REASONS } from './permissionReasons';
import { signReleases } from './releaseSigning';

test("no reason for a permission breaks the file that holds a language's reasons", () => {
  const reasons = Object.values(PERMISSION_REASONS).flatMap((language) => Object.values(language));
  // A backslash would start an escape sequence in that file. Comparing the filtered texts with an
  // empty list makes a failure show the offending ones.
  expect(reasons.filter((text) => /["\\\n]/.test(text))).toEqual([]);
});

/**
 * The value ends in a single backslash, which would escape Groovy's closing quote if it weren't
 * doubled. The apostrophe and the dollar sign test the quoting in both scripts.
 */
const SETTINGS = { NORVO_ICP_FILING: "it's $HOME\\" };

test.each([
  [
    'ios/.xcode.env',
    (script: string) => keepForXcode(script, SETTINGS),
    /^export NORVO_ICP_FILING='it'\\''s \$HOME\\'$[\s\S]*^export NODE_BINARY=/m,
  ],
  [
    'android/build.gradle',
    (script: string) => keepForGradle(script, SETTINGS),
    /^allprojects \{\n[^}]*Exec[^}]* environment 'NORVO_ICP_FILING', 'it\\'s \$HOME\\\\'$/m,
  ],
  [
    'android/app/src/main/java/com/helloworld/MainApplication.kt',
    setUpInMainApplication,
    /^import com\.livekit\.reactnative\.LiveKitReactNative$[\s\S]*onCreate\(\) \{\s+super\.onCreate\(\)\s+LiveKitReactNative\.setup\(this\)\n/m,
  ],
  [
    'ios/HelloWorld/AppDelegate.swift',
    setUpInAppDelegate,
    /^import livekit_react_native$[\s\S]*\) -> Bool \{\s+LivekitReactNative\.setup\(\)\n/m,
  ],
  [
    'android/app/build.gradle',
    signReleases,
    /release \{\s+storeFile [\s\S]*debug \{\s+signingConfig signingConfigs\.debug\s+\}\s+release \{[^}]*findByName\('release'\)/,
  ],
])('%s is changed once, in the right place', (file, setUp, changes) => {
  // `-O` sends the file to standard output, so nothing is unpacked on disk.
  const template = execFileSync('tar', ['-xzOf', 'node_modules/expo/template.tgz', `package/${file}`], {
    encoding: 'utf8',
  });
  const changed = setUp(template);
  expect(changed).toMatch(changes);
  // A second run on its own result must change nothing.
  expect(setUp(changed)).toBe(changed);
});
