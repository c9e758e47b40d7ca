import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import {
  decisionLabels,
  type Idea,
  type IdeaDecision,
  ideaDecisions,
  isHandledIdea,
  statusLabel,
} from '@/sync/personas/ideas';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const DECISION_MIN_WIDTH = 200;

/** An idea in full, with all the decisions that are possible. */
export function IdeaDetail({
  idea,
  loading,
  saving,
  onClose,
  onDecide,
}: {
  idea: Idea;
  loading: boolean;
  /** The decision that is being sent to the machine. */
  saving: IdeaDecision | null;
  onClose: () => void;
  onDecide: (idea: Idea, decision: IdeaDecision) => void;
}) {
  return (
    <View style={styles.page} testID="idea-detail">
      <Button
        variant="ghost"
        label={t('i18nWobba.allIdeas')}
        disabled={saving !== null}
        onPress={onClose}
        style={styles.back}
        testID="idea-back"
      />
      <View style={styles.head}>
        <Text selectable accessibilityRole="header" style={styles.title}>
          {idea.title}
        </Text>
        <Text style={styles.small} testID="idea-status">
          {statusLabel(idea.status)}
        </Text>
      </View>
      <Surface border style={styles.reasons}>
        <Text style={styles.heading}>{t('i18nWobba.whySuggested')}</Text>
        <Text selectable style={styles.text}>
          {idea.rationale}
        </Text>
        <Text style={[styles.heading, styles.next]}>{t('i18nWobba.minimalAction')}</Text>
        <Text selectable style={styles.text}>
          {idea.minimalAction}
        </Text>
        <Text selectable style={[styles.small, styles.next]}>
          {`${t('i18nWobba.originConversation')}${idea.originSessionId}\n${t('i18nWobba.evidenceVersion')}${idea.checkpoint}`}
        </Text>
      </Surface>
      {!isHandledIdea(idea) && (
        <View style={styles.decisions}>
          {ideaDecisions.map((decision) => (
            <Button
              key={decision}
              size="large"
              variant={decision === 'accepted' ? 'primary' : 'secondary'}
              label={decisionLabels[decision]}
              disabled={loading || saving !== null}
              loading={saving === decision}
              onPress={() => onDecide(idea, decision)}
              style={styles.decision}
              testID={`idea-${decision}`}
            />
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  back: { alignSelf: 'flex-start', marginLeft: -buttonTextInset() },
  head: { gap: ui.space[1] },
  title: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text },
  small: { ...ui.type.caption, color: theme.colors.textSecondary },
  reasons: { gap: ui.space[1] },
  heading: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  next: { marginTop: ui.space[3] },
  text: { ...ui.type.body, color: theme.colors.text },
  decisions: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3] },
  // Side by side if there is room.
  decision: { flexGrow: 1, flexBasis: DECISION_MIN_WIDTH },
}));
