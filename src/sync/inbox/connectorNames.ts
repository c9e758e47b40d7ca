/** What connectors and the sources made from them are called in the user's language. */
import type { ConnectorTemplate, InboxSubscription } from '../ops/inboxSources';
import { localizedConnectorName } from '../session/connectorNames';

type Catalogue = {
  subscriptions: readonly InboxSubscription[];
  templates: readonly ConnectorTemplate[];
};

export function connectorTemplateForSource(
  source: string,
  { subscriptions, templates }: Catalogue,
): ConnectorTemplate | undefined {
  const subscription = subscriptions.find(({ id }) => id === source);
  const madeFrom = templates.filter(({ templateId }) => templateId === subscription?.templateId);
  return (
    madeFrom.find(({ pluginId }) => pluginId === subscription?.pluginId) ??
    madeFrom[0] ??
    templates.find(({ templateId }) => templateId === source)
  );
}

/** The user's own name for it, else its platform's. */
export function connectorSourceDisplayName(source: string, catalogue: Catalogue, language: string): string {
  const own = catalogue.subscriptions.find(({ id }) => id === source)?.displayName?.trim();
  return own && own !== source ? own : connectorPlatformName(source, catalogue, language);
}

/** The name of what the source was made from, such as a mail service; else the source's id. */
export function connectorPlatformName(source: string, catalogue: Catalogue, language: string): string {
  const template = connectorTemplateForSource(source, catalogue);
  return template ? connectorTemplateDisplayName(template, language) : source;
}

export function connectorTemplateDisplayName(template: ConnectorTemplate, language: string): string {
  return (
    localizedConnectorName(template.displayNameLocalized, language) ||
    template.displayName?.trim() ||
    template.pluginName?.trim() ||
    template.templateId
  );
}
