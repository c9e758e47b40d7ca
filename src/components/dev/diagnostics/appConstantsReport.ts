/** Groups the platform's information about the app for the constants viewer. */
import type { AppConstantsSource } from '@/platform/appConstants';
import { isJsonObject } from '@/utils/json';

/**
 * A row whose text is ready to display. The screen recognises it by its `value` key, so a section
 * must not get a field of that name.
 */
type ConstantsFact = { title: string; value: string };
/**
 * A row for structured data. The data may be missing: JsonViewer then shows a plain row that says
 * so. Without `isOpen`, the section starts closed.
 */
type ConstantsSection = { title: string; data: unknown; isOpen?: boolean };
export type ConstantsGroup = { title: string; rows: readonly (ConstantsFact | ConstantsSection)[] };

const NOT_AVAILABLE = 'Not available';

/**
 * Single fields are read through readField, so a getter that throws costs its own row and not the
 * report. There are two ways to treat missing data: fixed rows stay and are marked as not
 * available, while rows wrapped in `present` disappear.
 */
export function readAppConstantsReport(
  { constants, nativeModules, isDevice }: AppConstantsSource,
  appConfig: unknown,
): ConstantsGroup[] {
  const constant = (name: string) => readField(constants, name);
  const update = (name: string) => readField(nativeModules.updates, name);
  // Shared by two groups. A launch flag of false reads "No", whereas a flag that is absent or not
  // a boolean reads "Not available".
  const embeddedLaunch: ConstantsFact = {
    title: 'Is Embedded Launch',
    value: yesOrNo(update('isEmbeddedLaunch')) ?? NOT_AVAILABLE,
  };
  // Kept unparsed, because two groups need different forms: one shows the parsed manifest, the
  // other the original text of those that came as strings. Modules without a manifest drop out
  // here, for both groups.
  const manifests = [
    { title: 'ExponentConstants Manifest', data: readManifest(nativeModules.constants) },
    { title: 'ExpoUpdates Manifest', data: readManifest(nativeModules.updates) },
    { title: 'EXDevLauncher Manifest', data: readManifest(nativeModules.devLauncher) },
  ].filter(({ data }) => data);
  // Unlike the manifests, this list isn't filtered, so a missing module still gets a row with its
  // status.
  const modules = [
    { title: 'ExponentConstants', data: nativeModules.constants },
    { title: 'ExpoUpdates', data: nativeModules.updates },
    { title: 'EXDevLauncher', data: nativeModules.devLauncher },
  ];

  const groups: ConstantsGroup[] = [
    {
      title: 'Configuration from Constants API',
      rows: [
        { title: 'Current App Config (expoConfig)', data: constant('expoConfig'), isOpen: true },
        { title: 'Legacy Manifest (manifest)', data: constant('manifest') },
        { title: 'Manifest 2 (manifest2)', data: constant('manifest2') },
        ...present({
          title: 'Updates Manifest',
          data: parseManifestText(readManifest(nativeModules.updates)),
        }),
      ],
    },
    {
      title: 'Raw Native Module Manifests',
      rows: [
        embeddedLaunch,
        ...manifests.map(({ title, data }) => ({ title, data: parseManifestText(data) })),
      ],
    },
    {
      title: 'Raw Manifest Strings',
      rows: manifests.flatMap(({ title, data }) =>
        typeof data === 'string' ? [{ title: `${title} (as text)`, data: { raw: data } }] : [],
      ),
    },
    {
      title: 'Resolved App Config',
      rows: [{ title: 'Loaded App Config (from @/config)', data: appConfig, isOpen: true }],
    },
    {
      title: 'System Constants',
      rows: [
        { title: 'Device ID', value: textOr(NOT_AVAILABLE, constant('deviceId')) },
        { title: 'Session ID', value: textOr(NOT_AVAILABLE, constant('sessionId')) },
        { title: 'Installation ID', value: textOr(NOT_AVAILABLE, constant('installationId')) },
        { title: 'Is Device', value: isDevice ? 'Yes' : 'No' },
        { title: 'Debug Mode', value: constant('debugMode') ? 'Yes' : 'No' },
        { title: 'App Ownership', value: textOr('N/A', constant('appOwnership')) },
        { title: 'Execution Environment', value: textOr('N/A', constant('executionEnvironment')) },
      ],
    },
    {
      title: 'Updates Information',
      rows: [
        { title: 'Update ID', value: textOr(NOT_AVAILABLE, update('updateId')) },
        { title: 'Release Channel', value: textOr(NOT_AVAILABLE, update('releaseChannel')) },
        { title: 'Channel', value: textOr(NOT_AVAILABLE, update('channel')) },
        embeddedLaunch,
      ],
    },
    {
      title: 'Platform Constants',
      rows: [{ title: 'Platform Constants', data: constant('platform') }],
    },
    { title: 'System Fonts', rows: [{ title: 'Available Fonts', data: constant('systemFonts') }] },
    {
      title: 'Native Modules',
      rows: [
        ...modules.map(({ title, data }) => ({ title, value: data ? 'Available' : NOT_AVAILABLE })),
        ...present({ title: 'ExponentConstants Module', data: nativeModules.constants }),
        ...present({ title: 'ExpoUpdates Module', data: nativeModules.updates }),
      ],
    },
    { title: 'All Constants (Debug)', rows: [{ title: 'Full Constants Object', data: constants }] },
  ];
  // This concerns the raw strings, the one group without a fixed row. It is empty when every
  // manifest found is an object, or when there is none.
  return groups.filter(({ rows }) => rows.length > 0);
}

/** Parses a manifest's text, or describes what is wrong with it. Returns any other value unchanged. */
function parseManifestText(manifest: unknown): unknown {
  // The text `null` is valid JSON and becomes null, which `present` then leaves out.
  if (typeof manifest !== 'string') return manifest;
  try {
    return JSON.parse(manifest);
  } catch (error) {
    // An object rather than a thrown error, so the viewer shows the message where the manifest
    // would have been. For example, the cut-off text `{"name":` gives a `parseError` with the
    // engine's own wording.
    return { parseError: error instanceof Error ? error.message : 'not JSON' };
  }
}

/** Returns the manifest as an object or as JSON text, or undefined if the module has neither. */
function readManifest(nativeModule: object | null): unknown {
  const manifest = readField(nativeModule, 'manifest');
  // An empty string doesn't count as a manifest, nor does a value that is neither text nor a JSON
  // object. Both lead to the second field.
  const hasOne = typeof manifest === 'string' ? manifest !== '' : isJsonObject(manifest);
  // The `||` belongs to the last branch alone and turns an empty or null `manifestString` into
  // undefined, so callers can test the result for truth.
  return hasOne ? manifest : readField(nativeModule, 'manifestString') || undefined;
}

/** An unreadable field must not hide the others. */
function readField(source: object | null, name: string): unknown {
  try {
    // Reflect.get runs getters and finds inherited fields just as a normal property access does,
    // but accepts any name on a plain `object` type. A null source, meaning no such module, gives
    // undefined.
    return source ? Reflect.get(source, name) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Returns a list of one or none, so that callers can spread it into their rows without a
 * condition.
 */
function present(section: ConstantsSection): ConstantsSection[] {
  return section.data ? [section] : [];
}

/**
 * Any falsy value counts as missing, so an empty channel name is shown as not available instead of
 * as a blank row.
 */
function textOr(missing: string, value: unknown): string {
  return value ? String(value) : missing;
}

/**
 * Tests the type and not the truth of the value, because false is a real answer. The undefined for
 * anything else lets the caller choose its own text with `??`.
 */
function yesOrNo(value: unknown): string | undefined {
  return typeof value === 'boolean' ? (value ? 'Yes' : 'No') : undefined;
}
