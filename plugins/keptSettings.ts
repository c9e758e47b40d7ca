/**
 * Gradle and Xcode evaluate the configuration again whenever they build the app, and Xcode doesn't have the shell's
 * environment. So each native project keeps the settings for which it was made.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import {
  CodeGenerator,
  type ConfigPlugin,
  WarningAggregator,
  withDangerousMod,
  withProjectBuildGradle,
} from 'expo/config-plugins';

type Settings = Readonly<Record<string, string>>;
type Options = {
  settings: Settings;
  /** Whether users can't choose a server themselves. */
  needsServer: boolean;
};

const NO_SERVER =
  'NORVO_PELLU_SERVER_URL is not set, so nobody could sign in to this app. Set it to the address of your server.';
const NO_PUSH =
  'is not set, so this app will get no push notifications. Set it to the id of your project at the push service.';

export const withKeptSettings: ConfigPlugin<Options> = (config, { settings, needsServer }) => {
  // Runs inside the two mods, so merely evaluating the configuration neither throws nor warns.
  // Each platform passes its own way to warn.
  const check = (warn: typeof WarningAggregator.addWarningIOS) => {
    // An empty string counts as not set here, as it does for the push project's id.
    const hasServer = settings.NORVO_PELLU_SERVER_URL || settings.NORVO_PRESET_SERVER_URL;
    if (needsServer && !hasServer) throw new Error(NO_SERVER);
    if (!settings.NORVO_PUSH_PROJECT_ID) warn('NORVO_PUSH_PROJECT_ID', NO_PUSH);
  };
  const onAndroid = withProjectBuildGradle(config, (file) => {
    check(WarningAggregator.addWarningAndroid);
    file.modResults.contents = keepForGradle(file.modResults.contents, settings);
    return file;
  });
  return withDangerousMod(onAndroid, [
    'ios',
    (project) => {
      check(WarningAggregator.addWarningIOS);
      // The file must exist by now, since reading it would throw otherwise.
      const path = join(project.modRequest.platformProjectRoot, '.xcode.env');
      writeFileSync(path, keepForXcode(readFileSync(path, 'utf8'), settings));
      return project;
    },
  ]);
};

/**
 * Single quotes keep the shell from expanding anything in a value. A quote within the value has to
 * close the string, add an escaped quote and open it again: `it's` becomes `'it'\''s'`.
 */
export function keepForXcode(script: string, settings: Settings): string {
  const lines = Object.entries(settings).map(
    ([name, value]) => `export ${name}='${value.replaceAll("'", `'\\''`)}'`,
  );
  return replaceSettings(script, lines, /^export NODE_BINARY=/, '#');
}

/**
 * Groovy doesn't interpolate single-quoted strings, so `$` can stay. Backslashes and single quotes
 * get a backslash: `it's` becomes `'it\'s'`.
 */
export function keepForGradle(script: string, settings: Settings): string {
  const lines = Object.entries(settings).map(
    ([name, value]) => `    environment '${name}', '${value.replace(/[\\']/g, '\\$&')}'`,
  );
  const block = ['allprojects {', '  tasks.withType(Exec).configureEach {', ...lines, '  }', '}'];
  return replaceSettings(script, block, /^allprojects \{$/, '//');
}

/**
 * Puts the lines above the first line that matches the anchor, between marker comments written
 * with the script's own comment sign. The opening marker holds a hash of the lines: the same
 * settings leave the script as it is, and changed ones replace the former block. Without an anchor
 * line it throws.
 */
function replaceSettings(script: string, lines: readonly string[], anchor: RegExp, comment: string): string {
  const newSrc = lines.join('\n');
  return CodeGenerator.mergeContents({
    src: script,
    newSrc,
    tag: 'build settings',
    anchor,
    offset: 0,
    comment,
  }).contents;
}
