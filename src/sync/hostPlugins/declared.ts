/** What plugins add to the app's screens. Plugins that are switched off are left out. */
import type { HostPlugin, PluginMessageAction, PluginPage } from './hostPlugin';

export type HostPluginMessageAction = PluginMessageAction & { pluginId: string };

/** A page that a plugin draws, bound to a place in the app. */
export type HostPluginSlotPage = { pluginId: string; page: PluginPage };

export function pluginMessageActions(plugins: readonly HostPlugin[]): HostPluginMessageAction[] {
  return plugins
    .filter(({ enabled }) => enabled)
    .flatMap(({ id: pluginId, messageActions }) => messageActions.map((action) => ({ ...action, pluginId })));
}

/** The page of the first plugin that has one for this place. */
export function pluginPageForSlot(plugins: readonly HostPlugin[], slot: string): HostPluginSlotPage | null {
  for (const { id: pluginId, enabled, pages } of plugins) {
    const page = enabled && pages.find((other) => other.slot === slot);
    if (page) return { pluginId, page };
  }
  return null;
}

/** The first plugin that connects a vendor's subscription on a page of the vendor. */
export function pluginSubscriptionOAuthTarget(
  plugins: readonly HostPlugin[],
): { pluginId: string; vendor: string; label: string | undefined } | null {
  for (const { id: pluginId, subscription } of plugins) {
    const { vendor, oauth } = subscription ?? {};
    if (vendor && oauth) return { pluginId, vendor, label: oauth.label };
  }
  return null;
}
