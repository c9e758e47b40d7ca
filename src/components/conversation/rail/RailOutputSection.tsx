/** The latest files that a conversation's agent has created. */
import { useState } from 'react';
import { outputFilesFromArtifacts } from '@/components/fileCards/outputFiles';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import type { IconName } from '@/components/ui/icons/Icon';
import { useSessionArtifacts } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { fileExtension } from '@/utils/filePreview';
import { LinkList, LinkRow, Row, Section } from './RailSection';

/**
 * The cut comes before everything else, so it also bounds the count in the header and the list
 * given to the preview: with 30 files both stop at 24.
 */
const MAX_FILES = 24;

/**
 * The keys are lower-case extensions without a dot. An extension that isn't listed gets the plain
 * document icon in the list below.
 */
const ICONS: ReadonlyMap<string, IconName> = new Map([
  ...['png', 'jpg', 'jpeg', 'webp', 'gif', 'svg'].map((type) => [type, 'image-outline'] as const),
  ...['mp4', 'mov', 'webm'].map((type) => [type, 'film-outline'] as const),
  ...['pdf', 'md'].map((type) => [type, 'document-text-outline'] as const),
]);

/**
 * Starts collapsed with the count in the header. Without files there is no toggle, which makes
 * Section stay open and show the row that says so.
 */
export function RailOutputSection({ sessionId }: { sessionId: string }) {
  const files = outputFilesFromArtifacts(useSessionArtifacts(sessionId)).slice(0, MAX_FILES);
  const { preview } = useSessionFiles(sessionId);
  const [isExpanded, setExpanded] = useState(false);
  const hasFiles = files.length > 0;
  // Used for both the pressed file and the whole list, so that the path handed to the preview also
  // occurs in its list.
  const pathOf = ({ absolutePath, path }: (typeof files)[number]) => absolutePath || path;
  return (
    <Section
      title={t('sessionRail.output')}
      icon="file-tray-stacked-outline"
      trailing={hasFiles ? files.length : t('sessionRail.none')}
      expanded={isExpanded}
      onToggle={hasFiles ? () => setExpanded(!isExpanded) : undefined}
      testID="session-rail-output-section"
    >
      {hasFiles ? (
        <LinkList testID="session-rail-output-list">
          {files.map((file) => (
            <LinkRow
              key={file.id}
              icon={ICONS.get(fileExtension(file.path)) ?? 'document-outline'}
              title={file.title}
              detail={file.detail}
              endIcon="chevron-forward"
              onPress={() => preview(pathOf(file), files.map(pathOf))}
              testID={`session-rail-output-${file.id}`}
            />
          ))}
        </LinkList>
      ) : (
        <Row label={t('sessionRail.file')} value={t('sessionRail.none')} />
      )}
    </Section>
  );
}
