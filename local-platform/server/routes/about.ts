/** Public information about the server. */
import { json, type Route } from '../http';

const EDITION = {
  id: 'standard',
  authMethods: ['email-password', 'generic-oauth', 'wechat'],
  oauthProviders: ['google'],
  openRegistration: true,
  payments: false,
  features: {
    skillhub: true,
    enterpriseSkills: false,
    dutyRoom: true,
    pluginMarketplace: true,
    agentMarket: true,
    websearch: true,
    imageGeneration: false,
    voice: true,
    embeddings: false,
    mobileOta: false,
    diagnosticsUpload: false,
    fileStream: true,
    liveCall: false,
    remoteControl: false,
  },
};

export const aboutRoutes: Route[] = [
  {
    method: 'GET',
    path: '/',
    // Clients recognise a server of the platform by this greeting. A browser gets the app instead.
    open: ({ headers }) =>
      headers.accept?.includes('text/html')
        ? null
        : { headers: { 'Content-Type': 'text/plain' }, body: 'Welcome to Pellu Server!' },
  },
  { method: 'GET', path: '/public/edition', open: () => json(EDITION) },
  { method: 'POST', path: '/v1/version', open: () => json({ available: false }) },
];
