/** Phones have no windows to minimise or close. */
export function WindowTitleBar() {
  return null;
}
