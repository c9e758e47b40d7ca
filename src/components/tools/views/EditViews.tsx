/** An agent's changes to a file, and a file that it wrote. */
import { View } from 'react-native';
import { trimIdent } from '@/sync/outbox/systemPrompt';
import { useSetting } from '@/sync/store/settingsHooks';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { ToolDiffView } from '../diff/DiffView';
import { ToolSectionView } from '../ToolPieces';
import { toolFullViewStyles } from '../toolFullViewStyles';
import { toolInputSchemas } from '../toolSchemas';
import type { ToolViewProps } from '../toolViewTypes';

const NO_CONTENTS = '<no contents>';

export function EditView({ tool }: ToolViewProps) {
  return <DiffSection tool={tool} {...editTexts(tool, toolInputSchemas.Edit.safeParse(tool.input).data)} />;
}

export function EditViewFull({ tool }: ToolViewProps) {
  return (
    <View style={toolFullViewStyles.sectionFullWidth}>
      <ToolDiffView
        tool={tool}
        {...editTexts(tool, toolInputSchemas.Edit.safeParse(tool.input).data)}
        showLineNumbers={useSetting('showLineNumbers')}
        showPlusMinusSymbols
      />
    </View>
  );
}

/** The whole file shows as added. */
export function WriteView({ tool }: ToolViewProps) {
  const { data } = toolInputSchemas.Write.safeParse(tool.input);
  return <DiffSection tool={tool} oldText="" newText={data?.content ?? NO_CONTENTS} />;
}

function DiffSection(props: { tool: ToolCall; oldText: string; newText: string }) {
  const showNumbers = useSetting('showLineNumbersInToolViews');
  return (
    <ToolSectionView fullWidth>
      <ToolDiffView {...props} showLineNumbers={showNumbers} showPlusMinusSymbols={showNumbers} />
    </ToolSectionView>
  );
}

type Edit = { old_string?: string | null; new_string?: string | null };

/**
 * Removes the common indentation, and the blank lines around the piece. Not from a change that waits for permission: it
 * may be the very indentation that changes.
 */
export function editTexts(
  { permission }: Pick<ToolCall, 'permission'>,
  edit: Edit | undefined,
): { oldText: string; newText: string } {
  const [oldText, newText] = [edit?.old_string ?? '', edit?.new_string ?? ''];
  if (permission?.status === 'pending') return { oldText, newText };
  return { oldText: trimIdent(oldText), newText: trimIdent(newText) };
}
