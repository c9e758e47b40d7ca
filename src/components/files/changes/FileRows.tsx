/** Files in a list, under headings if it has any. Each opens in the preview. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { encodePathParam } from '@/components/fileCards/filePathParam';
import { registerPreviewGroup } from '@/components/fileCards/previewGroups';
import { usePreviewPush } from '@/components/fileCards/previewPush';
import { sessionFileHref } from '@/components/fileCards/previewRoutes';
import { CardPart } from '@/components/ui/CardPart';
import { FileIcon } from '@/components/ui/FileIcon';
import { Item } from '@/components/ui/Item';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { VirtualList } from '@/components/ui/VirtualList';
import type { GitFileStatus } from '@/sync/git/gitStatusFiles';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';
import { type FileRow, type FilesRow, isFolder, sectionEntries } from './filesRows';

export function FileRows({ sessionId, rows }: { sessionId: string; rows: readonly FilesRow[] }) {
  const { bottom } = useSafeAreaInsets();
  const push = usePreviewPush();
  const open = ({ file: { fullPath }, section }: FileRow) => {
    const group = registerPreviewGroup(sectionEntries(sessionId, section));
    push(sessionFileHref(sessionId, encodePathParam(fullPath), group));
  };
  return (
    <VirtualList
      rows={rows}
      keyOf={({ key }) => key}
      kindOf={({ kind }) => kind}
      renderRow={(row) => (
        <ContentColumn>
          {row.kind === 'file' ? (
            <FileLine row={row} onOpen={open} />
          ) : (
            <SectionHeading
              title={row.text}
              titleStyle={[styles.heading, row.section !== 'found' && styles[row.section]]}
            />
          )}
        </ContentColumn>
      )}
      estimatedRowHeight={72}
      footer={<View style={{ height: bottom + ui.space[4] }} />}
    />
  );
}

function FileLine({ row, onOpen }: { row: FileRow; onOpen: (row: FileRow) => void }) {
  const { file, isFirst, isLast } = row;
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <CardPart isFirst={isFirst} isLast={isLast}>
      <Item
        title={revealHidden(file.fileName)}
        titleLines={1}
        subtitle={row.subtitle && revealHidden(row.subtitle)}
        subtitleLines={1}
        icon={
          isFolder(file) ? (
            <Icon name="octicon-file-directory" size={24} color={textSecondary} />
          ) : (
            <FileIcon fileName={file.fileName} />
          )
        }
        rightElement={'status' in file && <StatusIcon status={file.status} />}
        onPress={() => onOpen(row)}
        testID="files-row"
      />
    </CardPart>
  );
}

const STATUS_ICONS: Record<GitFileStatus, IconName> = {
  modified: 'octicon-diff-modified',
  added: 'octicon-diff-added',
  deleted: 'octicon-diff-removed',
  renamed: 'octicon-arrow-right',
  untracked: 'octicon-file',
};

function StatusIcon({ status }: { status: GitFileStatus }) {
  const { colors } = useUnistyles().theme;
  const tints: Record<GitFileStatus, string> = {
    modified: colors.box.warning.border,
    added: colors.success,
    deleted: colors.warningCritical,
    renamed: colors.textSecondary,
    untracked: colors.status.default,
  };
  return <Icon name={STATUS_ICONS[status]} size={20} color={tints[status]} />;
}

const styles = StyleSheet.create((theme) => ({
  heading: { textTransform: 'none' },
  staged: { color: theme.colors.ink.success },
  unstaged: { color: theme.colors.ink.warning },
}));
