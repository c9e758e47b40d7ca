import { Button } from '@/components/ui/Button';
import { mediaPicker, type PickedFile } from '@/platform/mediaPicker';
import { keepSharedFile } from '@/platform/sharedFiles';
import { isLoopbackHost, parseUrl } from '@/sync/server/endpointPolicy';
import { getServerUrl } from '@/sync/server/serverConfig';
import { createMemoryShareInbox } from '@/sync/share/memoryShareInbox';
import type { ShareDraft, ShareFile } from '@/sync/share/shareDraft';
import { replaceShareInbox } from '@/sync/share/shareInbox';
import { randomUUID } from '@/utils/randomUUID';
import { ControlRow, ControlSection } from './ControlSection';

const ARTICLE = {
  subject: 'Sow beans in May',
  text: 'Worth a try this year?\nhttps://garden.example/beans',
  sourceApp: 'Reader',
};

/**
 * Simulates a phone's share extension on devices that have none: it writes a draft to the shared container,
 * and the app opens its screen a moment later. It is only shown in development builds and with a local
 * server.
 */
export function ShareControls() {
  const isDeveloper = __DEV__ || isLoopbackHost(parseUrl(getServerUrl())?.hostname ?? '');
  if (!isDeveloper) return null;
  return (
    <ControlSection title="Shared by another app">
      <ControlRow label="opens a second later">
        <Button label="An article" testID="share-article" onPress={() => putDraft(ARTICLE)} />
        <Button
          label="Files of yours"
          testID="share-files"
          action={async () => putDraft({ files: await keepFiles(await mediaPicker.pickFiles()) })}
        />
        <Button
          label="A question, asked at once"
          testID="share-ask"
          onPress={() => putDraft({ text: 'When do I sow beans?', origin: 'ask' })}
        />
        <Button
          label="A quick ask about an image"
          testID="share-quick-ask"
          action={async () =>
            putDraft({ files: await keepFiles(await mediaPicker.pickImages(1)), origin: 'quick' })
          }
        />
      </ControlRow>
    </ControlSection>
  );
}

function putDraft(fields: Partial<ShareDraft>): void {
  replaceShareInbox(createMemoryShareInbox([{ id: randomUUID(), text: '', files: [], ...fields }]));
}

function keepFiles(picked: readonly PickedFile[]): Promise<ShareFile[]> {
  return Promise.all(
    picked.map(async ({ name, size, mime = '', readBase64 }) => ({
      name,
      size,
      mime,
      uri: await keepSharedFile(name, await readBase64()),
    })),
  );
}
