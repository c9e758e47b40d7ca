/**
 * Hears the daemon that runs beside the app and the app's own coming and going. Where there is such a daemon, news of its
 * sessions take this road and not that over the server.
 */
import { hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { watchAppState } from '@/platform/appState';
import { type HostEvent, type HostEventListen, listenHostEvent } from '@/platform/hostEvents';
import { freezePresenceClock } from '@/sync/machines/machinePresence';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { resyncLiveSubscriptions } from '../transcriptLoader/sessionInterest';
import { dispatchHostEventPayload } from './daemonPayloads';
import { featurePorts } from './featurePorts';
import { type LocalListener, type LocalSessionMembers, localSessionListeners } from './localSessionListeners';
import { noteMachineReturns } from './machineReturnWatch';
import type { SyncMembers } from './syncMembers';
import { TransientTypewriters } from './transientTypewriters';

export type LocalEventHost = LocalSessionMembers & Pick<SyncMembers, 'onAppBecameActive' | 'refreshMachines'>;

export class SyncLocalEventBridge {
  private readonly typewriters = new TransientTypewriters();
  private readonly stops = new Set<() => void>();
  private isRegistered = false;
  private isDisposed = false;

  constructor(
    private readonly host: LocalEventHost,
    private readonly nativeListen: HostEventListen = listenHostEvent,
  ) {}

  /** Gives the function that ends the listening; the bridge's own end does so too. */
  readonly listen = async (name: string, handler: (event: HostEvent) => void): Promise<() => void> => {
    if (this.isDisposed) return () => {};
    return this.endWithBridge(
      await this.nativeListen(name, (event) => {
        if (!this.isDisposed) handler(event);
      }),
    );
  };

  /** Gives the function that calls `end` before that; it is called once in any case. */
  endWithBridge(end: () => void): () => void {
    const stop = () => {
      if (this.stops.delete(stop)) end();
    };
    this.stops.add(stop);
    if (this.isDisposed) stop();
    return stop;
  }

  register(inDesktopShell: boolean): void {
    if (this.isRegistered || this.isDisposed) return;
    this.isRegistered = true;
    if (inDesktopShell || hasEmbeddedAndroidDaemon()) {
      void this.registerLocalSessionListeners();
      void this.registerHostEventListener();
      void this.registerDaemonSubscriberReadyListener();
    }
    if (inDesktopShell) featurePorts.registerBrowserPaneListeners(this);
    this.registerAppStateRefresh();
  }

  dispose(): void {
    this.isDisposed = true;
    this.typewriters.dispose();
    for (const stop of [...this.stops]) stop();
  }

  private registerLocalSessionListeners(): Promise<void> {
    return this.registerAll(
      'local-session listeners',
      localSessionListeners(this.host, this.typewriters),
      ' (state-update, metadata-update, session-upsert, agent-profile-updated, scheduled-tasks-updated, alive, message-appended, transient, subagents-updated)',
    );
  }

  private registerHostEventListener(): Promise<void> {
    return this.registerAll('local-host-event listener', [
      ['local-host-event', (payload) => dispatchHostEventPayload(this.host, payload)],
    ]);
  }

  private registerDaemonSubscriberReadyListener(): Promise<void> {
    const hear = () => {
      resyncLiveSubscriptions();
      const { localMachineId } = storage.getState();
      if (localMachineId) noteMachineReturns(this.host, new Set([localMachineId]));
      handleDaemonSubscriberReady(this.host, localMachineId, fetchDaemonHello);
    };
    return this.registerAll('local-daemon:subscriber-ready listener', [
      ['local-daemon:subscriber-ready', hear],
    ]);
  }

  private registerAppStateRefresh(): void {
    const end = watchAppState((active) => {
      if (active) {
        frontendLog('📱 App became active', 'debug');
        this.host.onAppBecameActive();
      } else {
        freezePresenceClock();
        frontendLog('📱 App state changed to: background', 'debug');
      }
    });
    this.endWithBridge(end);
  }

  /** One after another. Without the host's word on one, the app goes without the rest: the server tells most of it, too. */
  private async registerAll(name: string, listeners: readonly LocalListener[], details = ''): Promise<void> {
    try {
      for (const [event, hear] of listeners) await this.listen(event, ({ payload }) => hear(payload));
      frontendLog(`📥 ${name} registered${details}`, 'debug');
    } catch (error) {
      frontendLog(`Failed to register ${name}: ${errorText(error)}`, 'warn');
    }
  }
}

/** The daemon is there, perhaps anew. Before it has told which machine it is, everything is looked at again. */
export function handleDaemonSubscriberReady(
  host: Pick<SyncMembers, 'refreshMachines' | 'sessionsSync'>,
  localMachineId: string | null,
  fetchHello: (machineId: string) => Promise<void>,
): void {
  if (localMachineId) {
    void fetchHello(localMachineId);
    return;
  }
  // A daemon that is not there yet tells of itself again.
  host.refreshMachines().catch(() => {});
  host.sessionsSync.invalidate();
}
