/** Other agents, which are found by their address and given tasks through a machine. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { TextField, type TextFieldProps } from '@/components/ui/FormField';
import { FailureText } from '@/components/ui/StatusText';
import { InteractiveSurface, Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { type UiFailure, uiFailureText } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type AgentTask, artifactText, type FoundAgent } from './agentMarketplace';
import { useAgentMarketplace } from './useAgentMarketplace';

const CARD_WIDTH = 260;

export function AgentMarketplaceView({ machineId }: { machineId: string | undefined }) {
  const market = useAgentMarketplace(machineId);
  const { agents, selected, discovering, discoveryFailure, call } = market;
  const isWorking = call?.state === 'working';
  return (
    <View style={styles.view}>
      <TitledCard title={t('skills.agentDiscoverTitle')}>
        <FieldWithButton
          value={market.address}
          onChangeText={market.setAddress}
          placeholder={t('skills.agentDiscoverUrlPlaceholder')}
          autoCapitalize="none"
          autoCorrect={false}
          label={t(discovering ? 'skills.agentDiscovering' : 'skills.agentDiscoverAction')}
          busy={discovering}
          onSubmit={() => void market.discover()}
          name="agent-address"
        />
        <Failure failure={discoveryFailure} />
      </TitledCard>

      {agents.length === 0 ? (
        <CenteredNotice
          icon="apps-outline"
          title={t('skills.agentNoAgentsYet')}
          hint={t('skills.agentNoAgentsHint')}
        />
      ) : (
        <View style={styles.agents}>
          {agents.map((agent) => (
            <AgentCardView
              key={agent.address}
              agent={agent}
              isSelected={agent === selected}
              onPress={() => market.select(agent.address)}
            />
          ))}
        </View>
      )}

      {selected && (
        <TitledCard title={selected.card.name || selected.address}>
          <FieldWithButton
            value={market.text}
            onChangeText={market.setText}
            placeholder={t('skills.agentCallPlaceholder')}
            label={t(isWorking ? 'skills.agentCallSending' : 'skills.agentCallAction')}
            busy={isWorking}
            onSubmit={() => void market.send()}
            name="agent-task"
          />
          {call?.state === 'failed' && <Failure failure={call.failure} />}
          {call?.state === 'answered' && <TaskResult task={call.task} />}
        </TitledCard>
      )}
    </View>
  );
}

function TitledCard({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Surface tone="grouped" border style={styles.card}>
      <Text accessibilityRole="header" aria-level={2} style={styles.title}>
        {title}
      </Text>
      {children}
    </Surface>
  );
}

function FieldWithButton({
  label,
  busy,
  onSubmit,
  name,
  ...field
}: Omit<TextFieldProps, 'value'> & {
  value: string;
  label: string;
  busy: boolean;
  onSubmit: () => void;
  name: string;
}) {
  return (
    <View style={styles.entry}>
      <View style={styles.field}>
        <TextField {...field} onSubmitEditing={onSubmit} testID={name} />
      </View>
      <Button
        label={label}
        size="compact"
        disabled={!field.value.trim()}
        loading={busy}
        onPress={onSubmit}
        testID={`${name}-send`}
      />
    </View>
  );
}

function AgentCardView({
  agent: { address, card },
  isSelected,
  onPress,
}: {
  agent: FoundAgent;
  isSelected: boolean;
  onPress: () => void;
}) {
  const facts = [
    t('common.labelled', { label: t('skills.agentCardVersion'), value: card.version || '—' }),
    t('common.labelled', { label: t('skills.agentSkillsLabel'), value: card.skills.length }),
  ];
  return (
    <InteractiveSurface
      tone={isSelected ? 'accent' : 'grouped'}
      border
      onPress={onPress}
      style={styles.agent}
      testID="agent-card"
    >
      <Text numberOfLines={1} style={styles.title}>
        {card.name || address}
      </Text>
      <Text numberOfLines={2} style={styles.text}>
        {card.description}
      </Text>
      <Text numberOfLines={1} style={styles.facts}>
        {facts.join(' · ')}
      </Text>
    </InteractiveSurface>
  );
}

function TaskResult({ task: { status, artifacts } }: { task: AgentTask }) {
  return (
    <View style={styles.result} testID="agent-result">
      <Text style={styles.facts}>
        {t('common.withNote', { text: t('skills.agentCallResult'), note: status })}
      </Text>
      {artifacts.map((artifact, index) => (
        <Text key={index} selectable style={styles.artifact}>
          {artifactText(artifact)}
        </Text>
      ))}
    </View>
  );
}

function Failure({ failure }: { failure: UiFailure | null }) {
  return failure && <FailureText>{uiFailureText(failure)}</FailureText>;
}

const styles = StyleSheet.create((theme) => ({
  view: { gap: ui.space[4] },
  card: { gap: ui.space[3] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  entry: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  field: { flex: 1, minWidth: 0 },
  agents: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3] },
  agent: { width: CARD_WIDTH, gap: ui.space[1] },
  text: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  facts: { ...ui.type.caption, color: theme.colors.textSecondary },
  result: { gap: ui.space[1] },
  artifact: { ...ui.type.body, color: theme.colors.text },
}));
