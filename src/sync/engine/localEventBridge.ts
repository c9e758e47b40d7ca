/**
 * Listens to the daemon that runs beside the app, and watches the app's own state. Where there is such a daemon, the events
 * of its sessions arrive directly and not through the server.
 */
import { hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { watchAppState } from '@/platform/appState';
import {
  type ListenLocalDaemon,
  type LocalDaemonEvent,
  listenLocalDaemon,
} from '@/platform/localDaemonEvents';
import { freezePresenceClock } from '@/sync/machines/machinePresence';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { resyncLiveSubscriptions } from '../transcriptLoader/sessionInterest';
import { type DaemonEventMembers, type LocalListener, localSessionListeners } from './daemonEvents';
import { dispatchHostEventPayload } from './daemonPayloads';
import { featurePorts } from './featurePorts';
import { noteMachineReturns } from './machineReturnWatch';
import type { SyncMembers } from './syncMembers';
import { TransientTypewriters } from './transientTypewriters';

export type LocalEventHost = DaemonEventMembers &
  Pick<SyncMembers, 'onAppBecameActive' | 'refreshMachines' | 'refreshOpenSessionMessages'>;

export class SyncLocalEventBridge {
  private readonly typewriters = new TransientTypewriters();
  private readonly stops = new Set<() => void>();
  private isRegistered = false;
  private isDisposed = false;

  constructor(
    private readonly host: LocalEventHost,
    private readonly nativeListen: ListenLocalDaemon = listenLocalDaemon,
  ) {}

  /** Returns the function that ends the subscription. Disposing of the bridge ends it, too. */
  readonly listen = async (name: string, handler: (event: LocalDaemonEvent) => void): Promise<() => void> => {
    if (this.isDisposed) return () => {};
    return this.endWithBridge(
      await this.nativeListen(name, (event) => {
        if (!this.isDisposed) handler(event);
      }),
    );
  };

  /** Calls `end` exactly once: when the returned function is called, or else when the bridge is disposed of. */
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
    const onReady = () => {
      resyncLiveSubscriptions();
      const { localMachineId } = storage.getState();
      if (localMachineId) noteMachineReturns(this.host, new Set([localMachineId]));
      handleDaemonSubscriberReady(this.host, localMachineId, fetchDaemonHello);
    };
    return this.registerAll('local-daemon:subscriber-ready listener', [
      ['local-daemon:subscriber-ready', onReady],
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

  /**
   * Registers one listener after another. If the host refuses one, the rest are skipped: the server relays most of their
   * events.
   */
  private async registerAll(name: string, listeners: readonly LocalListener[], details = ''): Promise<void> {
    try {
      for (const [event, handle] of listeners) await this.listen(event, ({ payload }) => handle(payload));
      frontendLog(`📥 ${name} registered${details}`, 'debug');
    } catch (error) {
      frontendLog(`Failed to register ${name}: ${errorText(error)}`, 'warn');
    }
  }
}

/** The daemon has started or restarted. What it reported before, such as that an agent works, may be over without a word. */
export function handleDaemonSubscriberReady(
  host: Pick<SyncMembers, 'refreshMachines' | 'sessionsSync'>,
  localMachineId: string | null,
  fetchHello: (machineId: string) => Promise<void>,
): void {
  if (localMachineId) void fetchHello(localMachineId);
  // A daemon that isn't ready yet will announce itself again.
  else host.refreshMachines().catch(() => {});
  host.sessionsSync.invalidate();
}
