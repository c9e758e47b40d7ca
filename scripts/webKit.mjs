/** Finds the programs for the WebKit tests, or installs Debian's. */
import { findProgram, installDebianPackages } from './debianPackages.mjs';

const PACKAGE_OF_PROGRAM = { WebKitWebDriver: 'webkit2gtk-driver', Xvfb: 'xvfb', import: 'imagemagick' };

/** Returns null once they are installed, and otherwise the reason to skip these tests. CI may not skip them. */
export function ensureWebKit() {
  const missing = Object.entries(PACKAGE_OF_PROGRAM)
    .filter(([program]) => !findProgram([program]))
    .map(([, name]) => name);
  const obstacle = missing.length > 0 ? installDebianPackages(missing) : null;
  if (!obstacle) return null;
  const reason = `${missing.join(', ')} could not be installed: ${obstacle}`;
  if (process.env.CI) throw new Error(reason);
  return reason;
}
