/** The toolbar below the composer: the agent's permissions and sandbox, its MCP servers, and its background work. */
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { Text } from '@/components/ui/Text';
import { useWindowValue } from '@/hooks/useWindowValue';
import { hapticsLight } from '@/platform/haptics';
import {
  permissionModeColor,
  permissionModeIcon,
  permissionModeLabel,
} from '@/sync/session/permissionModeTable';
import { NORVO_PERMISSION_MODES } from '@/sync/settings/permissionModes';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import type { SessionAccessControls } from './useSessionAccessControls';

const LIST_WIDTH = { min: 180, max: 240, windowMargin: 48 };
const BACKGROUND_WORK_COLOR = '#34C759';
const SANDBOX_POLICIES = ['workspace_write', 'unrestricted'];

export type SessionToolbarProps = Partial<SessionAccessControls> & {
  mcpServerCount?: number;
  onMcpClick?: () => void;
  workItemCount?: number;
  onWorkItemsClick?: () => void;
};

export function SessionToolbar({
  permissionMode,
  onPermissionModeChange,
  sandboxPolicy,
  onSandboxPolicyChange,
  mcpServerCount = 0,
  onMcpClick,
  workItemCount = 0,
  onWorkItemsClick,
}: SessionToolbarProps) {
  const { textSecondary, permission } = useUnistyles().theme.colors;
  const { isCompact } = useContentWidth();
  return (
    <View
      style={[
        contentColumnStyle('reading'),
        styles.toolbar,
        { paddingHorizontal: isCompact ? ui.space[2] : ui.space[4] },
      ]}
      testID="session-toolbar"
    >
      {permissionMode && onPermissionModeChange && (
        <ChoiceControl
          name={t('i18nWobba.permissionMode')}
          chosen={permissionMode}
          choices={NORVO_PERMISSION_MODES}
          lookOf={(mode) => ({ icon: permissionModeIcon(mode), label: permissionModeLabel(mode) })}
          color={permissionModeColor(permissionMode, permission) ?? textSecondary}
          onChoose={onPermissionModeChange}
          testID="permission-mode"
        />
      )}
      {sandboxPolicy && onSandboxPolicyChange && (
        <ChoiceControl
          name={t('i18nWobba.sandboxPolicy')}
          chosen={sandboxPolicy}
          choices={SANDBOX_POLICIES}
          lookOf={(policy) => ({
            icon: policy === 'unrestricted' ? 'globe-outline' : 'folder-outline',
            label: sandboxPolicyLabel(policy),
          })}
          color={sandboxPolicy === 'unrestricted' ? permission.bypass : textSecondary}
          onChoose={onSandboxPolicyChange}
          testID="sandbox-policy"
        />
      )}
      {onMcpClick && mcpServerCount > 0 && (
        <ToolbarButton icon="server-outline" color={textSecondary} onPress={onMcpClick} testID="toolbar-mcp">
          {`MCP (${mcpServerCount})`}
        </ToolbarButton>
      )}
      {onWorkItemsClick && workItemCount > 0 && (
        <ToolbarButton
          icon="play"
          color={BACKGROUND_WORK_COLOR}
          onPress={onWorkItemsClick}
          testID="toolbar-work-items"
        >
          {t('i18nWobba.backgroundTasks', { count: workItemCount })}
        </ToolbarButton>
      )}
    </View>
  );
}

function sandboxPolicyLabel(policy: string): string {
  switch (policy) {
    case 'workspace_write':
      return t('agentInput.sandboxPolicy.workspaceWrite');
    case 'unrestricted':
      return t('agentInput.sandboxPolicy.unrestricted');
    default:
      return policy;
  }
}

/** Shows the current choice, and opens a list of the choices above it. */
function ChoiceControl({
  name,
  chosen,
  choices,
  lookOf,
  color,
  onChoose,
  testID,
}: {
  name: string;
  chosen: string;
  choices: readonly string[];
  lookOf: (choice: string) => { icon: IconName; label: string };
  color: string;
  onChoose: (choice: string) => Promise<void>;
  testID: string;
}) {
  const { radio, text, textSecondary, ink } = useUnistyles().theme.colors;
  const anchor = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  /** The choice that the agent hasn't confirmed yet. */
  const [awaited, setAwaited] = useState<string | null>(null);
  const width = useWindowValue((window) =>
    Math.min(LIST_WIDTH.max, Math.max(LIST_WIDTH.min, window.width - LIST_WIDTH.windowMargin)),
  );
  const { icon, label } = lookOf(awaited ?? chosen);
  const choose = (choice: string) => {
    hapticsLight();
    setOpen(false);
    setAwaited(choice);
    void onChoose(choice).finally(() => setAwaited((latest) => (latest === choice ? null : latest)));
  };
  return (
    <View ref={anchor} collapsable={false} style={styles.shrinking}>
      <ToolbarButton
        icon={icon}
        color={color}
        accessibilityLabel={`${name}: ${label}`}
        isExpanded={isOpen}
        isBusy={awaited !== null}
        onPress={() => setOpen(!isOpen)}
        testID={testID}
      >
        {label}
      </ToolbarButton>
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setOpen(false)}
        placement="top-start"
        width={width}
        testID={`${testID}-list`}
      >
        <View role="radiogroup" aria-label={name} style={styles.choices}>
          {choices.map((choice) => {
            const isChosen = choice === chosen;
            const look = lookOf(choice);
            return (
              <PlainPressable
                key={choice}
                role="radio"
                aria-checked={isChosen}
                feedback="fill"
                onPress={() => choose(choice)}
                style={styles.choice}
                testID={`${testID}-${choice}`}
              >
                <Icon
                  name={isChosen ? 'radio-button-on' : 'radio-button-off'}
                  size={18}
                  color={isChosen ? radio.active : radio.inactive}
                />
                <Icon name={look.icon} size={16} color={isChosen ? radio.active : textSecondary} />
                <Text
                  numberOfLines={1}
                  style={[styles.choiceLabel, { color: isChosen ? ink.radio.active : text }]}
                >
                  {look.label}
                </Text>
              </PlainPressable>
            );
          })}
        </View>
      </FloatingPopover>
    </View>
  );
}

function ToolbarButton({
  icon,
  color,
  accessibilityLabel,
  isExpanded,
  isBusy = false,
  onPress,
  children,
  testID,
}: {
  icon: IconName;
  color: string;
  accessibilityLabel?: string;
  /** Whether the button's list is open. Undefined for a button without a list. */
  isExpanded?: boolean;
  isBusy?: boolean;
  onPress: () => void;
  children: ReactNode;
  testID: string;
}) {
  const { colors } = useUnistyles().theme;
  const { isCompact } = useContentWidth();
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable
      aria-label={accessibilityLabel}
      aria-expanded={isExpanded}
      aria-busy={isBusy}
      feedback="fill"
      onPress={press}
      style={[styles.button, isCompact && styles.tight, isBusy && styles.busy]}
      testID={testID}
    >
      <Icon name={icon} size={14} color={color} />
      <Text numberOfLines={1} style={[styles.label, { color: inkOf(color, colors) }]}>
        {children}
      </Text>
      {isExpanded !== undefined && <Icon name="chevron-up" size={12} color={color} />}
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  toolbar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    paddingBottom: ui.space[1],
  },
  shrinking: { flexShrink: 1, minWidth: 0 },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
  },
  // With this padding, all buttons fit in one row on a phone.
  tight: { paddingHorizontal: ui.space[1] },
  busy: { opacity: 0.5 },
  label: { ...ui.type.label, flexShrink: 1 },
  choices: { padding: ui.space[1] },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: ui.control.input,
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.control,
  },
  choiceLabel: { ...ui.type.bodySmall, flexShrink: 1 },
});
