import { onDemand } from '@/components/ui/onDemand';
import { closeImagePreview, useImagePreviewRequest } from './openImagePreview';

const SessionImagePreview = onDemand(() =>
  import('./SessionImagePreview').then((preview) => preview.SessionImagePreview),
);

/** The root layout mounts it once. */
export function ImagePreviewLayer() {
  const request = useImagePreviewRequest();
  return request && <SessionImagePreview {...request} onClose={closeImagePreview} />;
}
