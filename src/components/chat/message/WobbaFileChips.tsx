/** The output files of a reply or of a thread's report, shown as cards. */
import { useEffect, useState } from 'react';
import { FileCard, FileCardColumn } from '@/components/fileCards/FileCard';
import { fileCardName, fileCardSubtitle } from '@/components/fileCards/fileCardText';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import { touchGap } from '@/components/ui/hitArea';
import { TEXT_BUTTON_HEIGHT, TextButton } from '@/components/ui/TextButton';
import { enginePort } from '@/sync/store/enginePort';
import { useSessionArtifacts } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { outputFileOwners, wobbaMessageFiles } from './wobbaMessageFiles';

const FOLDED_FILE_COUNT = 4;
/** On touch screens, the touch areas of the buttons below extend into the bubble. */
const toggleStyle = { marginBottom: touchGap(TEXT_BUTTON_HEIGHT, 0) / 2 };

type WobbaFileChipsProps = {
  sessionId: string;
  text: string;
  /** By default, the files that the text names. */
  outputPaths?: readonly string[];
};

export function WobbaFileChips({ sessionId, text, outputPaths }: WobbaFileChipsProps) {
  const [expanded, setExpanded] = useState(false);
  const artifacts = useSessionArtifacts(sessionId);
  const { isLocal, resolve, preview } = useSessionFiles(sessionId);
  // Whether the files are on this device is known only once its own machine id is.
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  const paths = outputPaths ?? wobbaMessageFiles(null, text, outputFileOwners(artifacts));
  if (paths.length === 0) return null;

  const foldedAway = paths.length - FOLDED_FILE_COUNT;
  return (
    <FileCardColumn>
      {(expanded ? paths : paths.slice(0, FOLDED_FILE_COUNT)).map((path) => {
        const name = fileCardName(path);
        const size = artifacts.find(({ canonicalPath }) => canonicalPath === path)?.byteSize;
        return (
          <FileCard
            key={path}
            name={name}
            subtitle={fileCardSubtitle(name, size)}
            absolutePath={resolve(path)}
            canUseLocalFilesystem={isLocal}
            reason="wobba-file-chip"
            onOpen={() => preview(path, paths)}
            testID="wobba-file-chip"
          />
        );
      })}
      {foldedAway > 0 && (
        <TextButton
          label={expanded ? t('i18nWobba.collapseFiles') : t('i18nWobba.moreFiles', { count: foldedAway })}
          expanded={expanded}
          onPress={() => setExpanded(!expanded)}
          style={toggleStyle}
        />
      )}
    </FileCardColumn>
  );
}
