/**
 * Since Android 11, an app learns which links others can open only if it says that it asks. The links of vendors' apps come
 * from plugins, so their schemes aren't known when the app is built.
 */
import { type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

const ANY_SCHEME = '*';

export const withVisibleApps: ConfigPlugin = (config) =>
  withAndroidManifest(config, (file) => {
    const { manifest } = file.modResults;
    const [{ intent: asked = [], ...queries } = {}, ...others] = manifest.queries;
    const isDeclared = asked.some(({ data }) => data?.some(({ $ }) => $['android:scheme'] === ANY_SCHEME));
    if (isDeclared) return file;
    const action = [{ $: { 'android:name': 'android.intent.action.VIEW' } }];
    const data = [{ $: { 'android:scheme': ANY_SCHEME } }];
    manifest.queries = [{ ...queries, intent: [...asked, { action, data }] }, ...others];
    return file;
  });
