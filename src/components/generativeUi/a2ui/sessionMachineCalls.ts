/** The calls that an interface in a conversation may make to the conversation's machine, once the user has agreed. */
import { askMachineCall } from '@/components/ui/request/askMachineCall';
import { showToast } from '@/components/ui/toast/toast';
import { ensureLocalMachineId } from '@/sync/localMachineId';
import { machineCallMcpTool, machineCallPluginRpc } from '@/sync/ops/plugins';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import type { InlineUiActions } from '../inlineUiActions';
import type { Consent } from './actionDispatcher';

const LOCAL_HOST_WAIT_MS = 1500;

type Args = Record<string, unknown>;

/** The place in which an interface shows. */
type Caller = Pick<InlineUiActions, 'author' | 'sessionId'>;

/** The user said no, or wasn't asked about this call. */
class NotAllowed extends Error {}

/** Only what the agent or a tool says in a conversation has the right to call its machine. */
function callerSession({ author, sessionId }: Caller): string {
  if (author && sessionId) return sessionId;
  const title = t('inlineUi.noMachineCalls');
  showToast({ type: 'error', title });
  throw new Error(title);
}

/** The machine on which the session runs, or else this computer's own. */
async function resolveSessionMachineId(sessionId: string): Promise<string | null> {
  const session = storage.getState().sessions.get(sessionId);
  return session?.metadata?.machineId || ensureLocalMachineId({ waitMs: LOCAL_HOST_WAIT_MS });
}

type Wanted = {
  from: Caller;
  pluginId?: string;
  name: string;
  values: Args;
  isControl?: boolean;
  holdsSecret?: boolean;
};

/** Returns the machine and the session of a call that the user allows. */
async function allowedCall({ from, isControl, holdsSecret, ...call }: Wanted) {
  const sessionId = callerSession(from);
  const machineId = await resolveSessionMachineId(sessionId);
  if (!machineId) {
    throw new Error(
      `No active machine connection for ${call.pluginId === undefined ? 'MCP tool' : 'Plugin RPC'}`,
    );
  }
  // Whoever has allowed the agent's forms a tool, with any values, didn't mean a password.
  const author = holdsSecret ? undefined : from.author;
  const isAllowed = await askMachineCall({ ...call, machineId, sessionId }, { author, isControl });
  if (!isAllowed) throw new NotAllowed(t('i18nWobba.notApproved'));
  return { machineId, sessionId };
}

/** For a page in the sandbox, which also learns that the user said no. `onStart` is called once they have agreed. */
export async function callToolForPage(
  from: Caller,
  name: string,
  values: Args,
  onStart?: () => void,
): Promise<unknown> {
  const { machineId, sessionId } = await allowedCall({ from, name, values });
  onStart?.();
  return machineCallMcpTool(machineId, name, values, sessionId);
}

/** For a surface. It shows nothing of a call that isn't allowed: the promise never settles. */
export function callSessionMcpTool(
  from: Caller,
  name: string,
  values: Args,
  { holdsSecret, onStart }: Consent,
): Promise<unknown> {
  return quietly(async () => {
    const { machineId, sessionId } = await allowedCall({
      from,
      name,
      values,
      holdsSecret,
      isControl: true,
    });
    onStart();
    return machineCallMcpTool(machineId, name, values, sessionId);
  });
}

/** The same for a method of a plugin. The call is limited to the session's project. */
export function callSessionPluginRpc(
  from: Caller,
  pluginId: string,
  method: string,
  values: Args,
  { holdsSecret, onStart }: Consent,
): Promise<unknown> {
  return quietly(async () => {
    const call = { from, pluginId, name: method, values, holdsSecret, isControl: true };
    const { machineId, sessionId } = await allowedCall(call);
    onStart();
    return machineCallPluginRpc(machineId, pluginId, method, values, sessionId);
  });
}

function quietly(call: () => Promise<unknown>): Promise<unknown> {
  return call().catch((error) => {
    if (error instanceof NotAllowed) return new Promise<never>(() => {});
    throw error;
  });
}
