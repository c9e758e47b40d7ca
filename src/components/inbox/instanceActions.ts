/** The changes that users make to a connected source. */
import type { Action } from '@/hooks/useAction';
import { Modal } from '@/modal/modalManager';
import { bindConnectorSource, setConnectorGroupDefaultMode } from '@/sync/inbox/connectorsWrites';
import { askAbout } from '@/sync/machines/machineInWords';
import { type TextKey, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { PresentationFailure } from '@/text/presentationFailure';
import { askAgent, busyRow, type ConnectorScreen, mountPrompt } from './agentDraft';

/** Resolves once the screen shows the machine's new state, with whether the machine made the change. */
export type SourceWrite = (machineId: string, sourceId: string) => Promise<boolean>;

export type SourceScreen = ConnectorScreen & {
  writes: { pause: SourceWrite; resume: SourceWrite; unmount: SourceWrite };
};

type Source = { sourceId: string; name: string };

export async function pauseInstance(
  { machineId, changes, writes }: SourceScreen,
  { sourceId, name }: Source,
): Promise<void> {
  if (!machineId || changes.busy) return;
  const isSure = await Modal.confirm(
    t('inbox.disconnectConfirmTitle'),
    askAbout(machineId, t('inbox.disconnectConfirmMessage', { name })),
    { confirmText: t('inbox.disconnect'), destructive: true },
  );
  if (!isSure) return;
  const pause = () => orFail(writes.pause(machineId, sourceId), 'inbox.disconnectFailed');
  await changes.run(pause, { row: busyRow.instance(sourceId) });
}

export function resumeInstance({ machineId, changes, writes }: SourceScreen, sourceId: string): void {
  if (!machineId) return;
  const resume = () => orFail(writes.resume(machineId, sourceId), 'inbox.resumeFailed');
  void changes.run(resume, { row: busyRow.instance(sourceId) });
}

export function askAgentToMount(screen: ConnectorScreen, source: Source): void {
  askAgent(screen, {
    row: busyRow.mount(source.sourceId),
    prompt: () => mountPrompt(source),
  });
}

export function mountInstanceOn(
  { machineId, mounting }: { machineId: string | undefined; mounting: Action },
  sourceId: string,
  sessionId: string,
): void {
  if (!machineId) return;
  const mount = () => orFail(bindConnectorSource(machineId, sourceId, sessionId), 'inbox.mountFailed');
  void mounting.run(mount, { row: sessionId });
}

export async function unmountInstance(
  { machineId, changes, writes }: SourceScreen,
  { sourceId, name }: Source,
): Promise<void> {
  if (!machineId || changes.busy) return;
  if (!(await confirmUnmount(machineId, name))) return;
  const unmount = () => orFail(writes.unmount(machineId, sourceId), 'inbox.unmountAllFailed');
  await changes.run(unmount, {
    row: busyRow.instance(sourceId),
    onFailure: (error, words) =>
      Modal.alert(t('inbox.unmountAllFailed'), error instanceof PresentationFailure ? undefined : words),
  });
}

export function confirmUnmount(machineId: string, name: string): Promise<boolean> {
  const question = askAbout(machineId, t('inbox.sourceUnbindConfirmBody'));
  return Modal.confirm(t('inbox.sourceUnbindConfirmTitle', { name }), question, {
    confirmText: t('inbox.sourceUnbindAction'),
    destructive: true,
  });
}

/** With `all`, the agent gets every message of a group, otherwise only those that are addressed to it. */
export async function toggleGroupAll(
  machineId: string | undefined,
  sourceId: string,
  all: boolean,
): Promise<void> {
  if (!machineId) return;
  const { ok, error } = await setConnectorGroupDefaultMode(machineId, sourceId, all);
  if (!ok) Modal.alert(t('inbox.groupAllFailed'), error && failureWords(error));
}

async function orFail(change: Promise<unknown>, failure: TextKey): Promise<void> {
  if (!(await change)) throw new PresentationFailure(failure);
}
