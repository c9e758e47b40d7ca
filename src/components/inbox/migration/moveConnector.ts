/** Moves a connector, with the conversation that gets its messages, to a machine that the user chooses. */
import type { ComponentType } from 'react';
import { Modal } from '@/modal';
import { type ConnectorMoveResult, migrateConnectorToMachine } from '@/sync/inbox/connectorMove';
import { applyRegionConstraints, regionConstraintsForDrivers } from '@/sync/inbox/connectorRegion';
import { type ConnectorExportPackage, exportConnectorSource } from '@/sync/ops/connectorExport';
import { machineInboxConnectorTemplates } from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

type Words = { title: string; message: string };

export type MovePlan<Target> = {
  loadTargets: () => Promise<readonly Target[]>;
  /** Resolves with the chosen machine, or null. */
  choose: (targets: readonly Target[], exported: ConnectorExportPackage) => Promise<string | null>;
  /** Whether `choose` itself shows that there is no target. */
  choosesFromNone: boolean;
  /** Explains why nothing can move without a credential. */
  credentialMissing: (isVaultLocked: boolean) => string;
  /** Shows if the platform gives no reason of its own. */
  noTarget: Words;
  done: Words;
  /** Explains results whose code means little to the user. */
  failureOf: (code: string, detail: string) => string | undefined;
};

/**
 * Shows the user how the move ended, unless they chose no target. Never rejects, and resolves with whether it moved.
 */
export async function moveConnector<Target extends { regionId?: string }>(
  machineId: string,
  source: string,
  plan: MovePlan<Target>,
): Promise<boolean> {
  try {
    const end = await move(machineId, source, plan);
    if (end) Modal.alert(end.title, end.message);
    return end === plan.done;
  } catch (error) {
    Modal.alert(t('i18nWobba.migrationFailed'), failureText(error));
    return false;
  }
}

async function move<Target extends { regionId?: string }>(
  machineId: string,
  source: string,
  plan: MovePlan<Target>,
): Promise<Words | null> {
  const failed = (message: string): Words => ({ title: t('i18nWobba.migrationFailed'), message });
  const exported = await exportConnectorSource(machineId, source);
  if (!exported.success) return failed(exported.message);
  const { connectors, platform, vaultLocked } = exported;
  const incomplete = connectors.find(({ connectorCredential }) => !connectorCredential);
  if (incomplete) return failed(plan.credentialMissing(incomplete.vaultLocked || vaultLocked));

  const [targets, templates] = await Promise.all([
    plan.loadTargets(),
    machineInboxConnectorTemplates(machineId),
  ]);
  const drivers = [platform, ...connectors.map((connector) => connector.platform)];
  const constraints = regionConstraintsForDrivers(
    templates,
    drivers.filter((driver) => driver !== undefined),
  );
  const { eligible, blocking } = applyRegionConstraints(targets, constraints);
  if (blocking || (eligible.length === 0 && !plan.choosesFromNone)) {
    return {
      title: blocking?.unavailableTitle || plan.noTarget.title,
      message: blocking?.unavailableMessage || plan.noTarget.message,
    };
  }

  const targetMachineId = await plan.choose(eligible, exported);
  if (!targetMachineId) return null;
  const result = await migrateConnectorToMachine({ sourceMachineId: machineId, targetMachineId, source });
  return result.ok ? plan.done : failed(failureMessage(result, plan));
}

function failureMessage(
  { code, detail }: Exclude<ConnectorMoveResult, { ok: true }>,
  { failureOf }: Pick<MovePlan<unknown>, 'failureOf'>,
): string {
  if (code === 'commit_unconfirmed') return t('i18nWobba.migrationUnconfirmed');
  return failureOf(code, detail ? `\n${detail}` : '') ?? (detail ? `${code}: ${detail}` : code);
}

type TargetDialog<Props> = ComponentType<
  Props & { onResolve: (choice: { targetMachineId: string }) => void; onClose: () => void }
>;

/** Resolves with null if the dialog closes without a choice. */
export function chooseTarget<Props extends object>(
  component: TargetDialog<Props>,
  props: Props,
): Promise<string | null> {
  return new Promise((resolve) => {
    const dialog = Modal.show({
      component,
      props: {
        ...props,
        onResolve: ({ targetMachineId }: { targetMachineId: string }) => resolve(targetMachineId),
      },
      onClosed: () => resolve(null),
    });
    if (!dialog) resolve(null);
  });
}
