/** The app's manifest in browsers; Node has none. */

/** The bundler writes the manifest's JSON text in place of this variable. */
const manifestText = process.env.APP_MANIFEST;

/** The manifest as the app package carries it: an object or its JSON text. */
export function embeddedManifest(): unknown {
  return manifestText ?? null;
}

/** The manifest of the running bundle, which may be newer than its package. */
export function runningManifest(): unknown {
  return manifestText ?? null;
}
