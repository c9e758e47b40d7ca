/** How far the desktop host is with fetching the pane's browser. No host reports it yet, and nothing shows it. */
import { create } from 'zustand';

type RuntimeInstall = {
  visible: boolean;
  /** "idle", "downloading", "error", or what the host calls it. */
  phase: string;
  /** Per cent. */
  progress: number;
  /** A code. */
  message: string;
  error: unknown;
};

type RuntimeInstallState = RuntimeInstall & {
  show(message?: string): void;
  setProgress(report: { phase?: string; progress?: number; message?: string }): void;
  hide(): void;
  setError(error: unknown): void;
};

const IDLE: RuntimeInstall = {
  visible: false,
  phase: 'idle',
  progress: 0,
  message: 'browser-download-pending',
  error: null,
};

export const useCefRuntimeInstallStore = create<RuntimeInstallState>()((set) => ({
  ...IDLE,
  show: (message = IDLE.message) => set({ ...IDLE, visible: true, phase: 'downloading', message }),
  setProgress: (report) =>
    set(({ phase, progress, message }) => ({
      visible: true,
      phase: report.phase ?? phase,
      progress: Math.max(0, Math.min(100, Math.round(report.progress ?? progress))),
      message: report.message ?? message,
      error: null,
    })),
  hide: () => set(IDLE),
  setError: (error) => set({ visible: true, phase: 'error', message: 'browser-install-failed', error }),
}));
