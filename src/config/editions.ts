/** What each product edition offers: sign-in, payments, server policy and feature flags. */
import { buildVariant, type VariantId } from './buildVariant';
import { OFFICIAL_CLOUD_URLS } from './officialClouds';

export type AuthMethod = 'email-password' | 'wechat' | 'apple' | 'generic-oauth';

export type EditionFeatures = {
  skillhub: boolean;
  enterpriseSkills: boolean;
  dutyRoom: boolean;
  pluginMarketplace: boolean;
  agentMarket: boolean;
  websearch: boolean;
  imageGeneration: boolean;
  voice: boolean;
  embeddings: boolean;
  mobileOta: boolean;
  diagnosticsUpload: boolean;
  fileStream: boolean;
  liveCall: boolean;
  remoteControl: boolean;
};

export type EditionDefinition = {
  id: VariantId;
  displayName: string;
  server: {
    /** In the order in which sign-in offers them. */
    authMethods: readonly AuthMethod[];
    openRegistration: boolean;
    payments: boolean;
    hostedMachines: boolean;
  };
  client: {
    byokPolicy: 'open' | 'proxy-only';
    serverUrlPolicy: 'baked' | 'ask-on-first-run';
    defaultServerUrl: string | null;
    officialCloudOrigins: readonly string[];
    allowManagedProxy: boolean;
    requireAuth: boolean;
  };
  features: EditionFeatures;
};

type EditionNetwork = { publicDohFallback: boolean; telemetryEnabled: boolean };

const { cn: chinaCloud, global: globalCloud } = OFFICIAL_CLOUD_URLS;

const standard: EditionDefinition = {
  id: 'standard',
  displayName: 'Norvo',
  server: {
    authMethods: ['email-password', 'wechat', 'apple', 'generic-oauth'],
    openRegistration: true,
    payments: true,
    hostedMachines: false,
  },
  client: {
    byokPolicy: 'open',
    serverUrlPolicy: 'baked',
    defaultServerUrl: chinaCloud,
    officialCloudOrigins: [chinaCloud, globalCloud],
    allowManagedProxy: true,
    requireAuth: false,
  },
  features: {
    skillhub: true,
    enterpriseSkills: false,
    dutyRoom: true,
    pluginMarketplace: true,
    agentMarket: true,
    websearch: true,
    imageGeneration: true,
    voice: true,
    embeddings: true,
    mobileOta: true,
    diagnosticsUpload: true,
    fileStream: true,
    liveCall: true,
    remoteControl: true,
  },
};

const tulv: EditionDefinition = {
  id: 'tulv',
  displayName: 'Tulv',
  server: {
    authMethods: ['email-password'],
    openRegistration: true,
    payments: false,
    hostedMachines: true,
  },
  client: {
    byokPolicy: 'proxy-only',
    serverUrlPolicy: 'ask-on-first-run',
    defaultServerUrl: null,
    officialCloudOrigins: [],
    allowManagedProxy: true,
    requireAuth: true,
  },
  features: {
    ...standard.features,
    enterpriseSkills: true,
    imageGeneration: false,
    voice: false,
    embeddings: false,
    liveCall: false,
  },
};

export const GENERATED_EDITIONS: Readonly<Record<VariantId | 'grell', EditionDefinition>> = {
  standard,
  tulv,
  grell: tulv,
  global: {
    ...standard,
    id: 'global',
    server: { ...standard.server, authMethods: ['email-password', 'apple', 'generic-oauth'] },
    client: {
      ...standard.client,
      defaultServerUrl: globalCloud,
      officialCloudOrigins: [globalCloud, chinaCloud],
    },
  },
  orlet: {
    ...standard,
    id: 'orlet',
    displayName: 'Norvo Orlet',
    client: { ...standard.client, defaultServerUrl: null },
    features: { ...standard.features, fileStream: false, liveCall: false, remoteControl: false },
  },
  vessu: {
    id: 'vessu',
    displayName: 'Norvo Vessu',
    server: {
      authMethods: ['email-password'],
      openRegistration: true,
      payments: false,
      hostedMachines: false,
    },
    client: { ...standard.client, defaultServerUrl: null, allowManagedProxy: false, requireAuth: true },
    features: {
      skillhub: false,
      enterpriseSkills: false,
      dutyRoom: true,
      pluginMarketplace: false,
      agentMarket: false,
      websearch: true,
      imageGeneration: false,
      voice: false,
      embeddings: false,
      mobileOta: false,
      diagnosticsUpload: false,
      fileStream: false,
      liveCall: false,
      remoteControl: false,
    },
  },
};

const openNetwork: EditionNetwork = { publicDohFallback: true, telemetryEnabled: true };
const closedNetwork: EditionNetwork = { publicDohFallback: false, telemetryEnabled: false };

export const GENERATED_EDITION_NETWORK: Readonly<Record<VariantId | 'grell', EditionNetwork>> = {
  standard: openNetwork,
  tulv: closedNetwork,
  grell: closedNetwork,
  global: openNetwork,
  orlet: openNetwork,
  vessu: closedNetwork,
};

export const currentEdition = GENERATED_EDITIONS[buildVariant.id];
export const currentEditionNetwork = GENERATED_EDITION_NETWORK[buildVariant.id];
