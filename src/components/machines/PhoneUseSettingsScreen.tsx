/**
 * The settings of the agent host that is embedded in an Android phone, and of its control over other apps in
 * the background.
 */
import { router } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import type { IconName } from '@/components/ui/icons/Icon';
import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Switch } from '@/components/ui/Switch';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { isAndroidPhoneUseAvailable } from '@/platform/androidHost';
import { ui } from '@/theme/sizeTokens';
import { phoneUseView } from './phoneUse/phoneUseStatus';
import { createPhoneUseSteps, embeddedHost, type PhoneUseHost } from './phoneUse/phoneUseSteps';

/** The texts of this page are the same in every language. */
const TITLE = '手机后台操作 (Phone Use)';
const FIRST_TIME_HINT =
  '首次点击「一键本机自拉起并自动授权」时，请在系统弹出的无线调试授权框中勾选「始终允许」并点确定，后续全部在本机自动完成。';

export function PhoneUseSettingsScreen() {
  return (
    <View style={styles.page}>
      <PageTopBar />
      <ItemList testID="screen-settings-phone-use">
        <View style={styles.heading}>
          <PageTitleBlock title={TITLE} />
        </View>
        {isAndroidPhoneUseAvailable() ? (
          <PhoneUseGroups host={embeddedHost} />
        ) : (
          <ItemGroup title={TITLE}>
            <Item
              title="仅支持 Android 本机客户端"
              subtitle="内嵌 Host 与 Vimra 后台虚拟屏只在 Android 手机 App 中提供"
              icon={<RowIcon name="phone-portrait-outline" />}
            />
          </ItemGroup>
        )}
      </ItemList>
    </View>
  );
}

export function PhoneUseGroups({ host }: { host: PhoneUseHost }) {
  const [steps] = useState(() => createPhoneUseSteps(host));
  const { status, busy, isCapsuleShown, message } = useStore(steps.state);
  const signedIn = useIsSignedIn();
  const { colors } = useUnistyles().theme;
  const { connected, disconnected } = colors.status;
  useEffect(() => void steps.begin(), [steps]);

  const view = phoneUseView(status);
  const { machineId } = view;
  return (
    <>
      <ItemGroup
        title="本机 Android Machine"
        footer="内嵌 Host 与桌面端共用同一套会话账本和智能体运行时，直接连接本机 Host 的 OwnerRpc，并在后台虚拟屏中隔离操作其他 App。"
      >
        <Item
          title={view.machineTitle}
          subtitle={view.machineSubtitle}
          icon={
            <RowIcon name="phone-portrait-outline" color={view.isHostRunning ? connected : disconnected} />
          }
          onPress={() =>
            machineId ? router.push(`/machine/${encodeURIComponent(machineId)}`) : void steps.refresh()
          }
          testID="phone-use-machine-row"
        />
        {machineId && (
          <Item
            title="模型与推理配置 (Profiles)"
            subtitle="管理本机 Android Machine 的推理模型与 API 密钥"
            icon={<RowIcon name="hardware-chip-outline" />}
            onPress={() => router.push(settingsHref('profiles', { machineId }))}
            testID="phone-use-profiles-row"
          />
        )}
        {signedIn && (
          <StepRow
            title={view.isBound ? '云端账号已绑定 (重新同步)' : '将本机 Machine 绑定到当前账号'}
            subtitle={
              view.isBound
                ? '电脑或网页端可直接看到并远程调度这台手机'
                : '一键签发独立设备令牌，使其他设备也能协同调度本机'
            }
            icon={view.isBound ? 'cloud-done-outline' : 'cloud-upload-outline'}
            color={view.isBound ? connected : undefined}
            isBusy={busy === 'bind'}
            onPress={steps.bindAccount}
            testID="phone-use-bind-account-btn"
          />
        )}
      </ItemGroup>

      <ItemGroup
        title="Vimra 后台虚拟屏与本机自拉起"
        footer={message ? `最近状态：${message}` : FIRST_TIME_HINT}
      >
        <Item
          title={view.isReady ? '后台手机控制已就绪' : '需要完成本机自拉起与授权'}
          subtitle={view.readiness}
          icon={
            <RowIcon
              name={view.isReady ? 'checkmark-circle' : 'alert-circle'}
              color={view.isReady ? connected : colors.warning}
            />
          }
          testID="phone-use-status-line"
        />
        <StepRow
          title="一键本机自拉起并自动授权"
          subtitle="通过本机无线调试自动拉起 :helper 并开启无障碍、电池白名单与重启恢复"
          icon="flash-outline"
          isBusy={busy === 'bootstrap'}
          onPress={steps.bootstrap}
          testID="phone-use-bootstrap-btn"
        />
        <Item
          title="后台小窗悬浮胶囊"
          subtitle="在右上角显示可拖拽「Norvo · 后台就绪」胶囊，点击展开实时查看后台虚拟屏画面"
          icon={<RowIcon name="albums-outline" />}
          rightElement={<Switch value={isCapsuleShown} onValueChange={steps.showCapsule} />}
          onPress={() => void steps.showCapsule(!isCapsuleShown)}
          testID="phone-use-overlay-switch"
        />
        <StepRow
          title="撤销本机授权"
          subtitle="关闭本机无障碍服务与自动恢复授权"
          icon="close-circle-outline"
          isBusy={busy === 'revoke'}
          onPress={steps.revoke}
          testID="phone-use-revoke-btn"
        />
        <StepRow
          title="刷新本机状态"
          subtitle="重新读取内嵌 Host 与 Vimra 平台的状态"
          icon="refresh"
          onPress={steps.refresh}
          testID="phone-use-refresh-btn"
        />
      </ItemGroup>
    </>
  );
}

/**
 * The row can be pressed again while its step runs, since the user may have dismissed a dialog of the phone's
 * system.
 */
function StepRow({
  icon,
  color,
  isBusy = false,
  onPress,
  ...row
}: {
  title: string;
  subtitle: string;
  icon: IconName;
  color?: string;
  isBusy?: boolean;
  onPress: () => Promise<void>;
  testID: string;
}): ReactNode {
  return (
    <Item
      {...row}
      icon={isBusy ? <ActivityIndicator size="small" /> : <RowIcon name={icon} color={color} />}
      onPress={() => void onPress()}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  heading: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    paddingHorizontal: ui.space[4],
  },
}));
