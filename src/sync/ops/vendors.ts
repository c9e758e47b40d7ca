/** The agents that a machine can run: the platform's own and those of outside vendors, as its daemon reports them. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { lenient, optionalFlag, optionalNumber, optionalText, readRows, textOrNull } from '@/utils/lenient';
import { getLocalHostInfo } from '../socket/localHost';
import { askMachine, askMachineForList, foldFailure, throwIfRefused } from './envelope';
import { type RuntimeControlCapability, RuntimeControlOutcomeSchema } from './runtimeControls';

const flag = z.boolean().catch(false);

/** How the vendor's service answers the machine. */
const ConnectionSchema = z.object({
  state: z.enum(['probing', 'connected', 'failed', 'unknown']).catch('unknown'),
  reason: optionalText,
  /** Epoch ms; 0 when it was never checked. */
  checkedAtUnixMs: z.number().catch(0),
  latencyMs: optionalNumber,
});

const StatusSchema = z.object({
  /** Such as "installed" and "notInstalled". */
  installState: optionalText,
  /** Such as "loggedIn", "loggedOut", "notRequired" and "unknown". */
  authState: optionalText,
  accountAuthenticated: optionalFlag,
  machineAuthenticated: optionalFlag,
  connection: lenient(ConnectionSchema),
});

const ControlSchema = lenient(z.object({ outcome: RuntimeControlOutcomeSchema, reason: textOrNull }));

const NO_CONTROLS = {};
const APPLIED: RuntimeControlCapability = { outcome: 'applied', reason: null };
const UNSUPPORTED: RuntimeControlCapability = { outcome: 'unsupported', reason: null };

const CapabilitiesSchema = z
  .object({
    setModel: flag,
    setPermissionMode: flag,
    setSandboxPolicy: flag,
    abort: flag,
    compact: flag,
    runtimeControls: z.object({ model: ControlSchema, permissionMode: ControlSchema }).catch(NO_CONTROLS),
  })
  .transform(({ runtimeControls: { model, permissionMode }, ...flags }) => ({
    ...flags,
    // Older daemons only report whether a control can be changed at all.
    runtimeControls: {
      model: model ?? (flags.setModel ? APPLIED : UNSUPPORTED),
      permissionMode: permissionMode ?? (flags.setPermissionMode ? APPLIED : UNSUPPORTED),
    },
  }));

const VendorSchema = z.object({
  name: z.string().min(1),
  available: z.boolean().catch(true),
  installed: optionalFlag,
  /** Null when the machine doesn't know. */
  loggedIn: z.boolean().nullish().catch(undefined),
  capabilities: z.preprocess((given) => given ?? {}, CapabilitiesSchema),
  status: lenient(StatusSchema),
});

export type VendorConnection = z.infer<typeof ConnectionSchema>;
export type VendorMeta = z.infer<typeof VendorSchema>;

const NEVER_CHECKED: VendorConnection = { state: 'unknown', checkedAtUnixMs: 0 };

/** Stands in for the list when no machine can be asked. */
const OWN_VENDOR: VendorMeta = {
  name: 'norvo',
  available: true,
  installed: true,
  loggedIn: null,
  capabilities: {
    setModel: true,
    setPermissionMode: true,
    setSandboxPolicy: true,
    abort: true,
    compact: true,
    runtimeControls: { model: APPLIED, permissionMode: APPLIED },
  },
  status: { installState: 'installed', authState: 'notRequired' },
};

/** A connection may also stand beside the status; then it is the newer one. */
const VendorReportSchema = z
  .preprocess(inCamelCase, VendorSchema.extend({ connection: lenient(ConnectionSchema) }))
  .transform(({ connection, ...vendor }) =>
    connection ? { ...vendor, status: { ...vendor.status, connection } } : vendor,
  );

export async function listAvailableVendorsStrict(machineId: string): Promise<VendorMeta[]> {
  const reports = await askMachineForList(machineId, 'list_available_vendors', 'vendors');
  return normalizeVendorList(readRows(reports, VendorReportSchema));
}

export async function listAvailableVendors(machineId: string | null | undefined): Promise<VendorMeta[]> {
  if (!machineId) return [OWN_VENDOR];
  return foldFailure(
    () => listAvailableVendorsStrict(machineId),
    () => [OWN_VENDOR],
  );
}

/** Has the machine, or without one this computer, try the vendor's service now. */
export async function probeVendorConnection(
  machineId: string | null | undefined,
  vendor: string,
): Promise<VendorConnection> {
  const target = machineId || (await getLocalHostInfo())?.machineId;
  if (!target) throw new Error('Local NorvoHost machine identity not available');
  const answer = await askMachine(target, 'probe_vendor_connection', { vendor });
  throwIfRefused(answer, `Failed to probe ${vendor} connection`);
  // Some daemons answer with the bare connection.
  const connection = answer.success === undefined ? answer : answer.connection;
  return ConnectionSchema.catch(NEVER_CHECKED).parse(inCamelCase(connection));
}

export function normalizeVendorList(vendors: readonly VendorMeta[]): VendorMeta[] {
  return vendors.map(resolveVendorMeta);
}

/** Fills in the fields that a report leaves out, as far as its other fields allow. */
export function resolveVendorMeta({
  connection,
  ...vendor
}: VendorMeta & { connection?: VendorConnection }): VendorMeta {
  const { status } = vendor;
  const installed = vendor.installed ?? vendor.available;
  const authState = status?.authState ?? authStateOf(vendor.loggedIn);
  return {
    ...vendor,
    available: installed,
    installed,
    loggedIn: vendor.loggedIn ?? isLoggedIn(authState),
    status: {
      ...status,
      installState: status?.installState ?? (installed ? 'installed' : 'notInstalled'),
      authState,
      connection: status?.connection ?? connection ?? NEVER_CHECKED,
    },
  };
}

function authStateOf(loggedIn: boolean | null | undefined): string {
  if (loggedIn === true) return 'loggedIn';
  return loggedIn === false ? 'loggedOut' : 'unknown';
}

function isLoggedIn(authState: string): boolean | null {
  if (authState === 'loggedIn') return true;
  return authState === 'loggedOut' ? false : null;
}

/** Older daemons write the names of fields in snake case; where a report has both, the newer name counts. */
function inCamelCase(value: unknown): unknown {
  if (!isJsonObject(value)) return value;
  const fields = Object.entries(value).map(([name, field]) => [name, inCamelCase(field)] as const);
  const older = fields.filter(([name]) => name.includes('_'));
  return {
    ...Object.fromEntries(older.map(([name, field]) => [camelCased(name), field])),
    ...Object.fromEntries(fields),
  };
}

function camelCased(name: string): string {
  return name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());
}
