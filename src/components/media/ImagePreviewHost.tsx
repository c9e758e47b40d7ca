import { onDemand } from '@/components/ui/onDemand';
import { showUnsaidFailure } from '@/components/ui/unsaidFailure';
import { closeImagePreview, useImagePreview } from './openImagePreview';

const SessionImagePreview = onDemand(
  () => import('./SessionImagePreview').then((preview) => preview.SessionImagePreview),
  (error) => {
    // Otherwise it would open by itself once there is a network.
    closeImagePreview();
    void showUnsaidFailure(error);
  },
);

/** The root layout mounts this view once. */
export function ImagePreviewHost() {
  const request = useImagePreview();
  return request && <SessionImagePreview {...request} onClose={closeImagePreview} />;
}
