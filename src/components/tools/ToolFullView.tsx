/** One tool call on a screen of its own. */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { useViewSource } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { TextPieces } from '@/components/ui/TextPieces';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { lacksDetails } from '@/sync/transcript/items/toolDetails';
import type { DisplayMessage, ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CodeView, MissingDetails } from './ToolPieces';
import { toolFullViewStyles } from './toolFullViewStyles';
import { hasToolValue, toolValueText } from './toolText';
import { getToolFullViewComponent } from './toolViewRegistry';

type ToolFullViewProps = {
  tool: ToolCall;
  metadata?: Metadata | null;
  /** The side chain that the call opened. */
  messages?: readonly DisplayMessage[];
  sessionId?: string;
};

const NO_MESSAGES: readonly DisplayMessage[] = [];

export function ToolFullView({
  tool,
  metadata = null,
  messages = NO_MESSAGES,
  sessionId,
}: ToolFullViewProps) {
  const { isCompact, gutter } = useContentWidth();
  const devModeEnabled = useLocalSetting('devModeEnabled');
  const OwnView = useViewSource(getToolFullViewComponent(tool.name || 'unknown'));
  const plain = <PlainSections tool={tool} />;
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingHorizontal: isCompact ? 0 : gutter }]}
      testID="tool-full-view"
    >
      <View style={contentColumnStyle('reading')}>
        {lacksDetails(tool) ? (
          <MissingDetails />
        ) : OwnView ? (
          <ErrorBoundary content={tool} fallback={plain}>
            <OwnView tool={tool} metadata={metadata} messages={messages} sessionId={sessionId} />
          </ErrorBoundary>
        ) : (
          OwnView === null && plain
        )}
        {devModeEnabled && <RawCall tool={tool} messages={messages} />}
      </View>
    </ScrollView>
  );
}

function PlainSections({ tool: { description, input, state, result } }: { tool: ToolCall }) {
  const { textSecondary, success, warningCritical } = useUnistyles().theme.colors;
  const hasResult = hasToolValue(result);
  return (
    <>
      {!!description && (
        <Section icon="information-circle" color={textSecondary} title={t('tools.fullView.description')}>
          <Text style={toolFullViewStyles.description}>{description}</Text>
        </Section>
      )}
      {hasToolValue(input) && (
        <Section icon="log-in" color={textSecondary} title={t('tools.fullView.inputParams')}>
          <CodeView code={toolValueText(input)} />
        </Section>
      )}
      {state === 'completed' && hasResult && (
        <Section icon="log-out" color={success} title={t('tools.fullView.output')}>
          <CodeView code={toolValueText(result)} />
        </Section>
      )}
      {state === 'error' && hasResult && (
        <Section icon="close-circle" color={warningCritical} title={t('tools.fullView.error')}>
          <View style={toolFullViewStyles.errorContainer}>
            <TextPieces text={toolValueText(result)} style={toolFullViewStyles.errorText} />
          </View>
        </Section>
      )}
      {state === 'completed' && !hasResult && (
        <View style={toolFullViewStyles.emptyOutputContainer}>
          <Icon name="checkmark-circle-outline" size={48} color={success} />
          <Text style={toolFullViewStyles.emptyOutputText}>{t('tools.fullView.completed')}</Text>
          <Text style={toolFullViewStyles.emptyOutputSubtext}>{t('tools.fullView.noOutput')}</Text>
        </View>
      )}
    </>
  );
}

function RawCall({ tool, messages }: { tool: ToolCall; messages: readonly DisplayMessage[] }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { name, state, description, input, result, createdAt, startedAt, completedAt, permission } = tool;
  const call = {
    name,
    state,
    description,
    input,
    result,
    createdAt,
    startedAt,
    completedAt,
    permission,
    messages,
  };
  return (
    <Section icon="code-slash" color={textSecondary} title={t('tools.fullView.rawJsonDevMode')}>
      <CodeView code={toolValueText(call)} />
    </Section>
  );
}

type SectionProps = { icon: IconName; color: string; title: string; children: ReactNode };

function Section({ icon, color, title, children }: SectionProps) {
  return (
    <View style={toolFullViewStyles.section}>
      <View style={toolFullViewStyles.sectionHeader}>
        <Icon name={icon} size={20} color={color} />
        <Text style={toolFullViewStyles.sectionTitle}>{title}</Text>
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: { paddingTop: ui.space[3] },
}));
