import { ContentModal } from '../ContentModal';
import { UrlTarget } from './UrlTarget';

/** Shows the website that a plugin's entry opens. */
export function UrlModal({ title, url, onClose }: { title: string; url: string; onClose: () => void }) {
  return (
    <ContentModal title={title} onClose={onClose}>
      <UrlTarget url={url} title={title} />
    </ContentModal>
  );
}
