/** Describes the running version in one line, with further details that a long press copies. */
import { manifestFields } from '@/config/manifestExtra';
import { runningManifest } from '@/platform/appManifest';
import { type RunningBundle, runningBundle } from '@/platform/runningBundle';
import { t } from '@/text';
import { trimmedField } from '@/utils/trimmedField';

/**
 * Shortens the id in the visible line only; the copied details carry it whole.
 * "01234567-89ab-cdef-0123-456789abcdef" shows as "01234567".
 */
const UPDATE_ID_CHARS = 8;
/** Used in the copied details, in every language. */
const UNKNOWN = 'unknown';

/**
 * With no arguments this describes the running app. A codeVersion of null reads as unknown, while
 * undefined falls back to the manifest.
 */
export function describeRunningVersion(
  bundle: RunningBundle = runningBundle,
  codeVersion: string | null = readCodeVersion(),
): { line: string; copyText: string } {
  const { isEmbedded, updateId, channel, runtimeVersion, packageVersion, packageBuild } = bundle;
  const unknown = t('settings.runningVersionUnknown');
  // A build number without a package version is dropped, so the package then reads as unknown.
  // "2.3.0" and "45" give "2.3.0 (45)", and "2.3.0" alone stays as it is.
  const nativeVersion =
    packageVersion && packageBuild ? `${packageVersion} (${packageBuild})` : packageVersion;
  const line = [
    codeVersion || unknown,
    channelLabel(channel),
    isEmbedded
      ? t('settings.runningVersionEmbedded')
      : t('settings.runningVersionUpdate', { id: updateId?.slice(0, UPDATE_ID_CHARS) || unknown }),
    t('settings.runningVersionNative', { version: nativeVersion || unknown }),
  ].join(' · ');
  // The fallbacks use || rather than ??, so an empty string counts as unknown too.
  const details = {
    codeVersion: codeVersion || UNKNOWN,
    channel: channel || UNKNOWN,
    updateId: isEmbedded ? `embedded (${updateId || UNKNOWN})` : updateId || UNKNOWN,
    runtimeVersion: runtimeVersion || UNKNOWN,
    nativeVersion: nativeVersion || UNKNOWN,
  };
  // The translated line comes first, then one "name: value" pair per row, in the order of the keys
  // above.
  const copyText = [line, ...Object.entries(details).map(([name, value]) => `${name}: ${value}`)].join('\n');
  return { line, copyText };
}

/**
 * A channel without a label of its own, such as "beta", is shown under its raw name.
 */
function channelLabel(channel: string | null): string {
  switch (channel) {
    case null:
    case '':
      return t('settings.runningVersionUnknown');
    case 'production':
      return t('settings.runningVersionChannelProduction');
    case 'rc':
    case 'preview':
      return t('settings.runningVersionChannelRc');
    case 'development':
      return t('settings.runningVersionChannelDevelopment');
    default:
      return channel;
  }
}

function readCodeVersion(): string | null {
  return trimmedField(manifestFields(runningManifest()), 'version');
}
