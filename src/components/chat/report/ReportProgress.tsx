/** The progress of a diagnostics bundle. */
import { Fragment } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { PercentBar } from '@/components/ui/PercentBar';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { diagnosticsFraction, diagnosticsStageLabel, diagnosticsSteps } from './diagnosticsText';
import type { BusyStage } from './useDiagnosticsRun';

/** Separates the steps in a workflow's text, in every language. */
const STEP_SEPARATOR = ' → ';

export function ReportProgress({ stage, onCancel }: { stage: BusyStage; onCancel: () => void }) {
  const { upload, asJob, jobId, progress } = stage;
  const label = progress
    ? diagnosticsStageLabel(progress)
    : t(asJob ? 'diagnostics.preparing' : 'diagnostics.generating');
  return (
    <>
      <AppModalHeader title={t(upload ? 'diagnostics.uploading' : 'diagnostics.saving')} />
      <AppModalBody contentContainerStyle={styles.body} testID="report-issue-progress">
        <View style={styles.status} aria-live="polite">
          <ActivityIndicator size="small" />
          <Text style={styles.label}>{label}</Text>
        </View>
        {asJob && <JobProgress stage={stage} />}
      </AppModalBody>
      {asJob && (
        <AppModalFooter>
          <ModalButton
            label={t('common.cancel')}
            variant="secondary"
            disabled={jobId === undefined}
            onPress={onCancel}
          />
        </AppModalFooter>
      )}
    </>
  );
}

function JobProgress({ stage: { upload, progress } }: { stage: BusyStage }) {
  const percent = progress ? Math.round(100 * diagnosticsFraction(progress, upload)) : 0;
  const current = progress ? diagnosticsSteps(upload).indexOf(progress.stage) : -1;
  const steps = t(upload ? 'diagnostics.uploadWorkflow' : 'diagnostics.localWorkflow').split(STEP_SEPARATOR);
  return (
    <>
      <PercentBar percent={percent} />
      <Text style={styles.steps}>
        {steps.map((step, index) => (
          <Fragment key={step}>
            {index > 0 && STEP_SEPARATOR}
            {index === current ? <Text style={styles.currentStep}>{step}</Text> : step}
          </Fragment>
        ))}
      </Text>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[3], paddingHorizontal: ui.space[6], paddingVertical: ui.space[5] },
  status: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  label: { ...ui.type.bodySmall, flexShrink: 1 },
  steps: { ...ui.type.caption, color: theme.colors.textSecondary },
  currentStep: { color: theme.colors.text },
}));
