/** LiveKit's native code must be set up before React Native starts, which only the app's own entry can do. */
import { type ConfigPlugin, withAppDelegate, withMainApplication } from 'expo/config-plugins';

export const withLiveKit: ConfigPlugin = (config) => {
  const onAndroid = withMainApplication(config, (file) => {
    file.modResults.contents = setUpInMainApplication(file.modResults.contents);
    return file;
  });
  return withAppDelegate(onAndroid, (file) => {
    file.modResults.contents = setUpInAppDelegate(file.modResults.contents);
    return file;
  });
};

export const setUpInMainApplication = (source: string): string =>
  insertAfter(
    insertAfter(
      source,
      /^import android\.app\.Application\n/m,
      'import com.livekit.reactnative.LiveKitReactNative\n',
    ),
    /^ {4}super\.onCreate\(\)\n/m,
    '    LiveKitReactNative.setup(this)\n',
  );

export const setUpInAppDelegate = (source: string): string =>
  insertAfter(
    insertAfter(source, /^import React\n/m, 'import livekit_react_native\n'),
    /didFinishLaunchingWithOptions launchOptions: .*\n {2}\) -> Bool \{\n/,
    '    LivekitReactNative.setup()\n',
  );

/** Does nothing when the line exists already, since the plugin may run again on the same project. */
function insertAfter(source: string, place: RegExp, line: string): string {
  if (source.includes(line)) return source;
  if (!place.test(source)) throw new Error(`The native project has no place for: ${line.trim()}`);
  return source.replace(place, (found) => found + line);
}
