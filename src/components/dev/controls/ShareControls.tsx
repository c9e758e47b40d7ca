import { Button } from '@/components/ui/Button';
import { mediaPicker, type PickedFile } from '@/platform/mediaPicker';
import { keepSharedFile } from '@/platform/sharedFiles';
import { createMemoryShareInbox } from '@/sync/share/memoryShareInbox';
import type { ShareDraft } from '@/sync/share/shareDraft';
import { replaceShareInbox } from '@/sync/share/shareInbox';
import { randomUUID } from '@/utils/randomUUID';
import { ControlRow, ControlSection } from './ControlSection';

const ARTICLE = {
  subject: 'Sow beans in May',
  text: 'Worth a try this year?\nhttps://garden.example/beans',
  sourceApp: 'Reader',
};
const QUESTION = { text: 'When do I sow beans?', origin: 'ask' } as const;

/** Acts as a phone's share extension, which hands a draft to the app. */
export function ShareControls() {
  return (
    <ControlSection title="Shared by another app">
      <ControlRow label="The app takes it a second later">
        <Button label="An article" testID="share-article" onPress={() => share(ARTICLE)} />
        <Button
          label="Files of yours"
          testID="share-files"
          action={async () => shareFiles(await mediaPicker.pickFiles())}
        />
        <Button label="A question, asked at once" testID="share-ask" onPress={() => share(QUESTION)} />
        <Button
          label="A quick ask about an image"
          testID="share-quick-ask"
          action={async () => shareFiles(await mediaPicker.pickImages(1), 'quick')}
        />
      </ControlRow>
    </ControlSection>
  );
}

function share(draft: Partial<ShareDraft>): void {
  replaceShareInbox(createMemoryShareInbox([{ id: randomUUID(), text: '', files: [], ...draft }]));
}

async function shareFiles(picked: readonly PickedFile[], origin?: 'quick'): Promise<void> {
  if (picked.length === 0) return;
  const files = picked.map(async ({ name, size, mime = '', readBase64 }) => ({
    name,
    size,
    mime,
    uri: await keepSharedFile(name, await readBase64()),
  }));
  share({ files: await Promise.all(files), origin });
}
