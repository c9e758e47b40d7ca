/** Domains that the platform uses beside its server's. */
import { buildSetting } from './buildSettings';

/** A site's address is its prefix, a dot and this domain. */
export const hostedSiteDomain = buildSetting('NORVO_HOSTED_SITE_DOMAIN') || 'sites.norvo.example';

/** The code printed on an agent box is a link to one of these. */
export const ORLET_SETUP_HOSTS: readonly string[] = [
  buildSetting('NORVO_ORLET_SETUP_HOST') || 'box.norvo.example',
];

/** The outside speech service on which dictation falls back; empty where there is none. */
export const speechServiceUrl = buildSetting('NORVO_SPEECH_SERVICE_URL').replace(/\/+$/, '');

/** Answers "/search?q=…". */
export const webSearchOrigin = buildSetting('NORVO_WEB_SEARCH_URL') || 'https://www.google.com';

/** Answers "/s2/favicons?domain=…&sz=…". */
export const faviconServiceOrigin = buildSetting('NORVO_FAVICON_URL') || 'https://www.google.com';
