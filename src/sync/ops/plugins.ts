/**
 * What host plugins offer in a machine's daemon: methods, pages, and the bridge between a page and a session. A
 * page may act for the project of one session, its owner; then every failure reaches the caller. Without an owner
 * a page that can't be had is simply not there.
 */
import { PresentationFailure } from '@/text/presentationFailure';
import { type DaemonCapability, machineHasCapability } from '../socket/daemonCapabilities';
import type { RpcParams } from '../socket/localHost';
import { askMachine, foldFailure, throwIfRefused, unwrapOrThrow } from './envelope';

const OWNER_SCOPE_CAPABILITY = 'plugin-owner-session-scope-v1';

/** A page stored with these would act for the session that it was stored in. */
const CONTEXT_PARAMS: ReadonlySet<string> = new Set([
  'workdir',
  'cwd',
  'project_dir',
  'projectDir',
  'ownerSessionId',
  'sessionId',
]);

/** A daemon that doesn't know owners would ignore the id and let the page act for any project. */
export async function requirePluginOwnerScope(machineId: string, ownerSessionId?: string): Promise<void> {
  if (ownerSessionId === undefined) return;
  if (ownerSessionId.trim() === '') throw new Error('Plugin ownerSessionId must not be empty');
  if (await machineOffers(machineId, OWNER_SCOPE_CAPABILITY)) return;
  throw new Error('Target daemon needs an upgrade for project-scoped plugin pages');
}

/** Asks the machine itself when the capability isn't known: the machine may have been updated since its last report. */
export async function machineOffers(machineId: string, capability: DaemonCapability): Promise<boolean> {
  if (machineHasCapability(machineId, capability)) return true;
  const { capabilities } = await askMachine(machineId, '__rpc.hello');
  return Array.isArray(capabilities) && capabilities.includes(capability);
}

export async function machineCallPluginRpc(
  machineId: string,
  pluginId: string,
  method: string,
  params: RpcParams = {},
  ownerSessionId?: string,
): Promise<unknown> {
  await requirePluginOwnerScope(machineId, ownerSessionId);
  const answer = await askMachine(machineId, 'plugin-rpc', { pluginId, method, params, ownerSessionId });
  return throwIfRefused(answer, `Plugin RPC failed: ${pluginId}.${method}`).data;
}

/** Null for a plugin without such a page. */
export function machineGetHostPluginPage(
  machineId: string,
  pluginId: string,
  page = 'index',
  ownerSessionId?: string,
): Promise<unknown> {
  return forOwner(machineId, ownerSessionId, null, async () => {
    const answer = await askMachine(machineId, 'get-host-plugin-page', { pluginId, page, ownerSessionId });
    return unwrapOrThrow(answer, 'Plugin page admission failed').data ?? null;
  });
}

export function machineStartPluginPageBridge(
  machineId: string,
  pluginId: string,
  sessionId: string,
  contextParams: RpcParams,
  ownerSessionId?: string,
): Promise<boolean> {
  return forOwner(machineId, ownerSessionId, false, async () => {
    const params = { pluginId, sessionId, contextParams, ownerSessionId };
    const answer = await askMachine(machineId, 'start-plugin-page-bridge', params);
    unwrapOrThrow(answer, 'Plugin page bridge admission failed');
    return true;
  });
}

export const machineStopPluginPageBridge = (machineId: string, sessionId: string): Promise<boolean> =>
  foldFailure(
    async () => (await askMachine(machineId, 'stop-plugin-page-bridge', { sessionId })).success === true,
    () => false,
  );

export function pluginPageParams(pageParams: RpcParams, overrides: RpcParams): RpcParams {
  const kept = Object.entries(pageParams).filter(([name]) => !CONTEXT_PARAMS.has(name));
  return { ...Object.fromEntries(kept), ...overrides };
}

/** Calls a tool as an agent would, for content in a conversation that has buttons of its own. */
export async function machineCallMcpTool(
  machineId: string,
  name: string,
  args: RpcParams = {},
  sessionId?: string,
): Promise<unknown> {
  const answer = await askMachine(machineId, 'call-mcp-tool', { name, arguments: args, sessionId });
  return unwrapOrThrow(answer, `MCP tool call failed: ${name}`).data;
}

export async function machineSetFeatureFlag(
  machineId: string,
  feature: string,
  enabled: boolean,
): Promise<void> {
  const answer = await askMachine(machineId, 'feature-flags-set', { feature, enabled });
  unwrapOrThrow(answer, new PresentationFailure('i18nFinal.settingFailed'));
}

async function forOwner<T>(
  machineId: string,
  ownerSessionId: string | undefined,
  otherwise: T,
  ask: () => Promise<T>,
): Promise<T> {
  if (ownerSessionId === undefined) return foldFailure(ask, () => otherwise);
  await requirePluginOwnerScope(machineId, ownerSessionId);
  return ask();
}
