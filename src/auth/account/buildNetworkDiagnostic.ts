/** Explains to the user why the server can't be reached. */
import { OFFICIAL_CLOUD_URLS, type OfficialRegion } from '@/config/officialClouds';
import { classifyNetworkFailure, extractErrorText, type NetworkFailureKind } from '@/net/networkDiagnostic';
import type { ServerRegion } from '@/sync/server/serverRegion';
import { t } from '@/text';

export type NetworkDiagnostic = {
  kind: Exclude<NetworkFailureKind, 'other'>;
  rawMessage: string;
  serverUrl: string;
  canSwitchRegion: boolean;
  alternateRegion: OfficialRegion | null;
  title: string;
  hint: string;
  switchRegionLabel: string | null;
};

type DiagnosticInput = {
  error: unknown;
  serverUrl?: string;
  regionMode: ServerRegion;
  isPrivateDeployment: boolean;
  isWebDeployment: boolean;
};

const HINTS = {
  'proxy-refused': 'startupDiagnostic.proxyRefusedHint',
  'server-timeout': 'startupDiagnostic.serverTimeoutHint',
  'server-network': 'startupDiagnostic.serverNetworkHint',
} as const;

const OTHER_REGION = { cn: 'global', global: 'cn', custom: null } as const;
const SWITCH_LABELS = {
  cn: 'startupDiagnostic.switchToCn',
  global: 'startupDiagnostic.switchToGlobal',
} as const;

export function buildNetworkDiagnostic(input: DiagnosticInput): NetworkDiagnostic | null {
  const rawMessage = extractErrorText(input.error);
  const server = input.serverUrl || OFFICIAL_CLOUD_URLS.cn;
  const kind = classifyNetworkFailure(rawMessage, server);
  if (kind === 'other') return null;
  const alternateRegion =
    input.isPrivateDeployment || input.isWebDeployment ? null : OTHER_REGION[input.regionMode];
  return {
    kind,
    rawMessage,
    serverUrl: server,
    canSwitchRegion: alternateRegion !== null,
    alternateRegion,
    title:
      kind === 'proxy-refused'
        ? t('startupDiagnostic.proxyRefusedTitle')
        : t('startupDiagnostic.serverUnreachableTitle', { server }),
    // The other hints advise to switch the region.
    hint:
      kind === 'proxy-refused' || alternateRegion
        ? t(HINTS[kind], { server })
        : t('startupDiagnostic.checkNetworkHint'),
    switchRegionLabel: alternateRegion && t(SWITCH_LABELS[alternateRegion]),
  };
}
