/** What connectors and the sources made from them are called in the user's language. */
import type { ConnectorTemplate, InboxSubscription } from '../ops/inboxSources';
import { localizedConnectorName } from '../session/mountedSourceNames';

/** Scripts with blanks between words need a whole word. */
const ENDS_IN_CONNECTOR =
  /(?:连接器|連接器|コネクタ|커넥터|(?:^|[^a-z\d_])(?:connector|konektor|conector|connecteur|connettore)|(?:^|[^a-zÀ-ÖØ-öø-ɏЀ-ԯ\d_])коннектор)$/iu;

const collator = new Intl.Collator();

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
  return own && own !== source ? own : sourcePlatformName(source, catalogue, language);
}

/** The name of what the source was made from, such as a mail service; else the source's id. */
export function sourcePlatformName(source: string, catalogue: Catalogue, language: string): string {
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

/** Templates without a place of their own come last. */
export function compareConnectorTemplates(
  a: ConnectorTemplate,
  b: ConnectorTemplate,
  language: string,
): number {
  const placeOf = ({ displayOrder }: ConnectorTemplate) => displayOrder ?? Number.MAX_SAFE_INTEGER;
  return (
    placeOf(a) - placeOf(b) ||
    collator.compare(connectorTemplateDisplayName(a, language), connectorTemplateDisplayName(b, language))
  );
}

/** Machines name a platform by the driver that connects it, or by the template. */
export function connectorPlatformDisplayName(
  platform: string,
  templates: readonly ConnectorTemplate[],
  language: string,
): string {
  const template =
    templates.find(({ driver }) => driver === platform) ??
    templates.find(({ templateId }) => templateId === platform);
  return template ? connectorTemplateDisplayName(template, language) : platform;
}

/** The platform's name with the word for connector, unless it ends in that word already, in whatever language. */
export function formatConnectorTypeLabel(
  platform: string,
  wording: (params: { platform: string }) => string,
): string {
  const name = platform.trim();
  return !name || ENDS_IN_CONNECTOR.test(name) ? name : wording({ platform: name });
}
