/** The sections of the rail. Each subscribes to its own data, so that none renders for another's changes. */
import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import {
  type RailBackground,
  RailBackgroundSection,
  type RailEnvironment,
  RailEnvironmentSection,
  type RailPluginCounts,
  RailPluginsSection,
} from './RailFactSections';
import { RailOutputSection } from './RailOutputSection';
import { RailPendingSection } from './RailPendingSection';
import { RailPlanSection } from './RailPlanSection';
import { RailStepSection } from './RailStepSection';
import { RailThreadsSection } from './RailThreadsSection';
import { RailWebSection } from './RailWebSection';

export type RailSectionsProps = RailEnvironment &
  RailPluginCounts &
  RailBackground & {
    sessionId: string;
    /** The conversation has the compact style of a persona, with fewer technical details. */
    wobbaSurface: boolean;
  };

export function RailSections({
  sessionId,
  wobbaSurface,
  modelName,
  runtimeEffort,
  permissionMode,
  sandboxPolicy,
  activeSkillCount,
  agentCount,
  mcpServerCount,
  workItems,
  onOpenWorkItem,
}: RailSectionsProps) {
  const conversation = { sessionId, wobbaSurface };
  return (
    <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.sections}>
      <RailThreadsSection sessionId={sessionId} />
      <RailPendingSection sessionId={sessionId} />
      {wobbaSurface && <RailStepSection sessionId={sessionId} />}
      <RailPlanSection {...conversation} />
      <RailOutputSection sessionId={sessionId} />
      <RailWebSection {...conversation} />
      <RailEnvironmentSection
        {...conversation}
        modelName={modelName}
        runtimeEffort={runtimeEffort}
        permissionMode={permissionMode}
        sandboxPolicy={sandboxPolicy}
      />
      {!wobbaSurface && (
        <>
          <RailPluginsSection
            activeSkillCount={activeSkillCount}
            agentCount={agentCount}
            mcpServerCount={mcpServerCount}
          />
          <RailBackgroundSection workItems={workItems} onOpenWorkItem={onOpenWorkItem} />
        </>
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  sections: { gap: ui.space[3] },
});
