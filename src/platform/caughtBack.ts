/**
 * Lets the app's own back button return to a page that the router's stack no longer holds. The browser's history still
 * has that page, so its Back needs no help.
 */
let isPageShown = () => false;

/**
 * Sets the way back from the page that shows now.
 * @param isShown whether that page still shows
 * @param _goBack is called once on phones, whose back button would otherwise follow the router's stack
 */
export function catchBack(isShown: () => boolean, _goBack: () => void): void {
  isPageShown = isShown;
}

/** Runs the way back from within the app. Returns false when none was set for the page that shows. */
export function followCaughtBack(): boolean {
  if (!isPageShown()) return false;
  isPageShown = () => false;
  history.back();
  return true;
}
