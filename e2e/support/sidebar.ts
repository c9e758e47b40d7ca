/** Navigation through the sidebar, or through the drawer that replaces it on phones. */
import type { Page } from 'playwright-core';
import { shown } from './page';

/**
 * Clicks a conversation's row. A thread's row is visible while its persona is shown, and may be among the earlier ones.
 */
export async function clickInSidebar(page: Page, sessionId: string): Promise<void> {
  const row = shown(page, `sidebar-row-${sessionId}`);
  const earlier = shown(page, 'thread-history').and(page.locator('[aria-expanded=false]'));
  await row.or(earlier).first().waitFor();
  if (!(await row.isVisible())) await earlier.click();
  await row.click();
}

export async function openAccount(page: Page): Promise<void> {
  const ofDrawer = shown(page, 'account-bar');
  const ofSidebar = shown(page, 'icon-rail').getByTestId('open-settings');
  await ofDrawer.or(ofSidebar).waitFor();
  if (await ofDrawer.isVisible()) return ofDrawer.click();
  await ofSidebar.click();
  await shown(page, 'settings-profile-card').click();
}
