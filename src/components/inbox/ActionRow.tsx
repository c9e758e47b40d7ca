import type { ReactNode } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { CatalogueRow } from '@/components/ui/CatalogueRow';
import { StatusText, type StatusTone } from '@/components/ui/StatusText';
import { t } from '@/text';

export const ROW_ICON_SIZE = 36;

export type ActionRowProps = {
  title: string;
  subtitle?: string;
  /** The icon must be `ROW_ICON_SIZE` points wide. */
  icon: ReactNode;
  /** Shows in place of an action. */
  state?: { text: string; tone: StatusTone };
  action?: { label: string; run: () => void; testID: string };
  busy: boolean;
  onPress?: () => void;
  /** Shows below the subtitle. */
  children?: ReactNode;
  testID: string;
};

/** A row of a list of connectors, with at most one thing to do about it. */
export function ActionRow({ title, subtitle, state, action, busy, ...row }: ActionRowProps) {
  return (
    <CatalogueRow
      {...row}
      name={title}
      text={subtitle}
      end={
        action && (
          <Button
            label={action.label}
            accessibilityLabel={t('common.labelled', { label: action.label, value: title })}
            size="compact"
            variant="ghost"
            textStyle={styles.link}
            loading={busy}
            onPress={action.run}
            style={styles.button}
            testID={action.testID}
          />
        )
      }
      state={
        !action &&
        (busy ? <Waiting /> : !!state?.text && <StatusText tone={state.tone}>{state.text}</StatusText>)
      }
    />
  );
}

function Waiting() {
  const { textSecondary } = useUnistyles().theme.colors;
  return <ActivityIndicator size="small" color={textSecondary} />;
}

const styles = StyleSheet.create((theme) => ({
  // The label ends where the states of other rows end.
  button: { paddingHorizontal: 0 },
  link: { paddingHorizontal: 0, color: theme.colors.ink.textLink },
}));
