/** Checks for updates of the desktop app as long as it runs, and shows their dialog. */
import { onDemand } from '@/components/ui/onDemand';
import { DOWNLOADED } from '@/sync/store/desktopUpdateStatus';
import { useStorage } from '@/sync/store/storage';
import { useTauriUpdate } from './useTauriUpdate';

const DesktopUpdateModal = onDemand(() =>
  import('./DesktopUpdateModal').then((dialog) => dialog.DesktopUpdateModal),
);

export function DesktopUpdateModalContainer() {
  const update = useTauriUpdate();
  const visible = useStorage((state) => state.showDesktopUpdateModal);
  const setVisible = useStorage((state) => state.setShowDesktopUpdateModal);
  if (update.attention.kind === 'none') return null;
  return (
    <DesktopUpdateModal
      visible={visible}
      version={update.version}
      notes={update.notes}
      downloading={update.downloading}
      progress={update.progress}
      error={update.error}
      installBlocked={update.installBlocked}
      applyFailure={update.applyFailure}
      onClose={() => setVisible(false)}
      onConfirm={update.progress === DOWNLOADED ? update.relaunchApp : update.startDownload}
    />
  );
}
