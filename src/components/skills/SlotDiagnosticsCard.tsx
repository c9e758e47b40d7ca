/** Lists the entries that were declared for the app's interface but have no place in it. */
import { StyleSheet } from 'react-native-unistyles';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { type SlotDiagnostic, slotDiagnostics } from '@/sync/uiSlots/slotDiagnostics';
import { slotCopyInChinese } from '@/sync/uiSlots/uiSlotsManage';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';
import { ui } from '@/theme/sizeTokens';

const ENGLISH = {
  title: 'UI entries not shown',
  hint: 'These entries are declared, but this app has no place for them.',
  plugin: 'Plugin',
  user: 'Mine',
  unregistered: 'unregistered slot',
  'target-not-accepted': 'target not accepted by this slot',
};

const CHINESE: typeof ENGLISH = {
  title: '未显示的界面入口',
  hint: '这些入口已声明，但当前界面没有对应的位置。',
  plugin: '插件',
  user: '我的',
  unregistered: '未登记的插槽',
  'target-not-accepted': '该插槽不接受此目标',
};

/** Takes all plugins, also those that the page doesn't show. */
export function SlotDiagnosticsCard({ plugins }: { plugins: readonly HostPlugin[] }) {
  const diagnostics = slotDiagnostics(
    useUiSlotsStore(({ state }) => state),
    plugins,
  );
  if (diagnostics.length === 0) return null;

  const copy = slotCopyInChinese() ? CHINESE : ENGLISH;
  const lineOf = ({ source, owner, entryId, slot, reason }: SlotDiagnostic) =>
    `${copy[source]} ${owner} · ${entryId} · ${slot} — ${copy[reason]}`;
  return (
    <Surface tone="grouped" border style={styles.card} testID="slot-diagnostics">
      <SectionHeading title={copy.title} hint={copy.hint} inset="none" style={styles.heading} />
      {diagnostics.map((diagnostic, index) => (
        <Text key={index} numberOfLines={1} style={styles.text}>
          {lineOf(diagnostic)}
        </Text>
      ))}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[1] },
  heading: { paddingTop: 0 },
  text: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
