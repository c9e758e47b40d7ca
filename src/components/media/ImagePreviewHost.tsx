import { onDemand } from '@/components/ui/onDemand';
import { closeImagePreview, useImagePreview } from './openImagePreview';

const SessionImagePreview = onDemand(() =>
  import('./SessionImagePreview').then((preview) => preview.SessionImagePreview),
);

/** The root layout mounts this view once. */
export function ImagePreviewHost() {
  const request = useImagePreview();
  return request && <SessionImagePreview {...request} onClose={closeImagePreview} />;
}
