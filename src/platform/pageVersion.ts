/**
 * Notices that the server has another version of this page. The bundles that this one would load later are gone then.
 * Only browsers load the app in parts.
 */

/** The build names the first script after its content, which lists all other bundles. */
const FIRST_SCRIPT = /\/entry-[\w-]+\.js/;

/** A view whose bundle is missing may try to load it at every render. */
const ASK_AGAIN_AFTER_MS = 5_000;

let asked: Promise<boolean> | null = null;

/** The name of the running version; null where the app is not loaded in parts. */
function runningVersion(): string | null {
  if (typeof document === 'undefined') return null;
  const sources = [...(document.scripts ?? [])].map(({ src }) => src.match(FIRST_SCRIPT)?.[0]);
  return sources.find((name) => name !== undefined) ?? null;
}

/** Resolves with false if the server doesn't answer. Never rejects. */
export function isPageOutdated(): Promise<boolean> {
  asked ??= askServer().then((isOutdated) => {
    if (!isOutdated) {
      setTimeout(() => {
        asked = null;
      }, ASK_AGAIN_AFTER_MS);
    }
    return isOutdated;
  });
  return asked;
}

/** Every bundle arrives as a script, whoever asked for it. */
export function watchLostBundles(listener: () => void): void {
  if (runningVersion() === null) return;
  const onError = ({ target, error }: ErrorEvent) => {
    // Some servers answer with their start page instead of a refusal, which is no script.
    if (target instanceof HTMLScriptElement || error instanceof SyntaxError) listener();
  };
  window.addEventListener('error', onError, { capture: true });
}

async function askServer(): Promise<boolean> {
  const running = runningVersion();
  if (running === null) return false;
  try {
    // The server's interface may answer at the same address.
    const response = await fetch('/', { cache: 'no-store', headers: { Accept: 'text/html' } });
    // The page of a network that asks for a sign-in names no version.
    const served = response.ok ? (await response.text()).match(FIRST_SCRIPT)?.[0] : undefined;
    return served !== undefined && served !== running;
  } catch {
    return false;
  }
}
