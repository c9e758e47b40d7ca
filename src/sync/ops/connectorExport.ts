/** Packs a connector with its conversation, so that it can move to another machine. */
import { z } from 'zod';
import { listOf, optionalNumber, optionalText, textOrNull } from '@/utils/lenient';
import { askMachine, foldFailure } from './envelope';

const ConnectorSchema = z.object({
  source: optionalText,
  platform: optionalText,
  external_id: optionalText,
  display_name: textOrNull,
  connector_credential: z.unknown().optional(),
  vault_locked: z.boolean().catch(false),
});

const PackageSchema = ConnectorSchema.extend({
  session_id: optionalText,
  client_version: optionalText,
  package_format_version: z.unknown().optional(),
  message_count: optionalNumber,
  local_profile_id: textOrNull,
  cloud_profile_id: optionalText,
  secret_count: optionalNumber,
  connectors: listOf(ConnectorSchema),
  size_bytes: optionalNumber,
  package_b64: optionalText,
});

export type ConnectorExportPackage = ReturnType<typeof readPackage>;

/** While moving between machines is switched off, `message` says so. */
export function exportConnectorSource(
  machineId: string,
  source: string,
): Promise<ConnectorExportPackage | { success: false; message: string }> {
  const read = async () => {
    const { success, error, data } = await askMachine(machineId, 'export-duty-source', { source });
    const exported = PackageSchema.safeParse(data);
    return success && exported.success ? readPackage(exported.data) : failed(error || 'export failed');
  };
  return foldFailure(read, failed);
}

function readPackage(data: z.infer<typeof PackageSchema>) {
  const own = readConnector(data);
  return {
    success: true as const,
    ...own,
    sessionId: data.session_id,
    clientVersion: data.client_version,
    packageFormatVersion: data.package_format_version,
    messageCount: data.message_count,
    localProfileId: data.local_profile_id,
    cloudProfileId: data.cloud_profile_id,
    secretCount: data.secret_count,
    // A package of a single connector may describe it in its own fields.
    connectors: data.connectors.length > 0 ? data.connectors.map(readConnector) : [own],
    sizeBytes: data.size_bytes,
    packageB64: data.package_b64,
  };
}

function readConnector(data: z.infer<typeof ConnectorSchema>) {
  return {
    source: data.source,
    platform: data.platform,
    externalId: data.external_id,
    displayName: data.display_name,
    /** A connector can't move without it, nor while the vault that keeps it is locked. */
    connectorCredential: data.connector_credential,
    vaultLocked: data.vault_locked,
  };
}

function failed(message: string): { success: false; message: string } {
  return { success: false, message };
}
