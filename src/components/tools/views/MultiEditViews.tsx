/** Several edits of one file, one below the other. */
import { Fragment } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { useSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { DiffScroll, DiffView, useWrappedLines } from '../diff/DiffView';
import { ToolSectionView } from '../ToolPieces';
import { toolFullViewStyles } from '../toolFullViewStyles';
import { toolInputSchemas } from '../toolSchemas';
import type { ToolViewProps } from '../toolViewTypes';
import { editTexts } from './EditViews';

export function MultiEditView({ tool }: ToolViewProps) {
  const showNumbers = useSetting('showLineNumbersInToolViews');
  const wrapLines = useWrappedLines(tool);
  const edits = editsOf(tool.input);
  if (edits.length === 0) return null;
  return (
    <ToolSectionView fullWidth>
      <DiffScroll enabled={!wrapLines} content={contentOf(edits)}>
        <View style={[styles.column, styles.gaps]}>
          {edits.map((edit, index) => (
            <View key={index} style={styles.edit}>
              {tool.permission?.status === 'pending' && edit.replace_all && (
                // Nobody should allow more replacements than they have seen.
                <View style={styles.above}>
                  <ReplaceAllBadge />
                </View>
              )}
              <DiffView
                {...editTexts(tool, edit)}
                showLineNumbers={showNumbers}
                showPlusMinusSymbols={showNumbers}
                wrapLines={wrapLines}
              />
            </View>
          ))}
        </View>
      </DiffScroll>
    </ToolSectionView>
  );
}

export function MultiEditViewFull({ tool }: ToolViewProps) {
  const showNumbers = useSetting('showLineNumbers');
  const wrapLines = useWrappedLines(tool);
  const edits = editsOf(tool.input);
  if (edits.length === 0) return null;
  return (
    <View style={toolFullViewStyles.sectionFullWidth}>
      <DiffScroll enabled={!wrapLines} content={contentOf(edits)}>
        <View style={styles.column}>
          {edits.map((edit, index) => (
            <Fragment key={index}>
              {index > 0 && <View style={styles.rule} />}
              <View style={styles.header}>
                <Text style={styles.editNumber}>
                  {t('tools.multiEdit.editNumber', { index: index + 1, total: edits.length })}
                </Text>
                {edit.replace_all && <ReplaceAllBadge />}
              </View>
              <DiffView {...editTexts(tool, edit)} showLineNumbers={showNumbers} wrapLines={wrapLines} />
            </Fragment>
          ))}
        </View>
      </DiffScroll>
    </View>
  );
}

function ReplaceAllBadge() {
  return (
    <View style={styles.badge}>
      <Text style={styles.badgeText}>{t('tools.multiEdit.replaceAll')}</Text>
    </View>
  );
}

const contentOf = (edits: ReturnType<typeof editsOf>) => edits[0]?.new_string ?? '';

function editsOf(input: unknown) {
  return toolInputSchemas.MultiEdit.safeParse(input).data?.edits ?? [];
}

const styles = StyleSheet.create((theme) => ({
  column: { flexGrow: 1 },
  gaps: { gap: ui.space[2] },
  rule: { height: StyleSheet.hairlineWidth, marginTop: ui.space[3], backgroundColor: theme.colors.divider },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[3],
  },
  editNumber: { ...ui.type.label, ...semiBoldText() },
  edit: { flexGrow: 1, gap: ui.space[1] },
  above: { alignItems: 'flex-start', paddingHorizontal: ui.space[2] },
  badge: {
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.accent.subtle,
  },
  badgeText: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
