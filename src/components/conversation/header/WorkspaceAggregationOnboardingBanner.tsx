/** Explains once that conversations are now grouped by their real working directories. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { shouldShowWorkspaceAggregationOnboarding } from '@/sync/personas/workspaces/workspaceTree';
import { useLocalSettingMutable } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** These texts are the same in every language. */
const TEXTS = {
  title: '工作目录已按真实路径统一整理',
  description:
    '原有项目文件夹与历史对话均已无损保留，按各自真实工作目录原样呈现在左侧线程树与进展页的「按目录」视图中；PC 端右键即可打开目录或复制路径。',
  inspect: '查看工作目录',
  dismiss: '知道了',
};

export function WorkspaceAggregationOnboardingBanner({
  onInspectWorkspaces,
}: {
  onInspectWorkspaces?: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const [seen, setSeen] = useLocalSettingMutable('workspaceAggregationOnboardingSeen');
  const machineId = useWobbaStore((state) => state.machineId);
  const homeDir = useStorage(({ machines }) => machines.get(machineId)?.metadata?.homeDir);
  const isShown = useWobbaStore((state) =>
    shouldShowWorkspaceAggregationOnboarding({ ...state, seen, homeDir }),
  );
  if (!isShown) return null;
  const inspect = () => {
    setSeen(true);
    onInspectWorkspaces?.();
  };
  return (
    <ContentColumn style={styles.area}>
      <View style={styles.card} testID="workspace-onboarding">
        <Icon name="folder-open-outline" size={18} color={colors.textLink} />
        <View style={styles.content}>
          <Text style={styles.title}>{TEXTS.title}</Text>
          <Text style={styles.description}>{TEXTS.description}</Text>
          <View style={styles.buttons}>
            {onInspectWorkspaces && <Button label={TEXTS.inspect} size="compact" onPress={inspect} />}
            <Button label={TEXTS.dismiss} variant="secondary" size="compact" onPress={() => setSeen(true)} />
          </View>
        </View>
      </View>
    </ContentColumn>
  );
}

const styles = StyleSheet.create((theme) => ({
  area: { paddingVertical: ui.space[2], pointerEvents: 'box-none' },
  card: {
    flexDirection: 'row',
    gap: ui.space[3],
    padding: ui.space[3],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surface,
  },
  content: { flex: 1, gap: ui.space[1] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.secondary, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2], marginTop: ui.space[2] },
}));
