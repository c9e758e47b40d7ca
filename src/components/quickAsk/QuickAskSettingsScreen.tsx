/** Explains how to open quick ask from anywhere on the phone. */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { watchAppState } from '@/platform/appState';
import { type QuickAskModule, quickAskModule } from '@/platform/quickAsk';
import { offerQuickAskShortcut } from '@/platform/shortcutFile';
import { markQuickAskSetUp, setUpQuickAsk } from '@/quickAsk/quickAskSetup';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { QUICK_ASK_TEXTS, QUICK_ASK_SETTINGS_TEXTS as TEXTS } from './quickAskTexts';

/** The system reports only that its settings have opened, and not what the user chooses there. */
const CHOICE_SETTLES_MS = 1500;

export function QuickAskSettingsScreen() {
  const [native] = useState(quickAskModule);
  return (
    <SettingsPage
      standalone
      title={QUICK_ASK_TEXTS.title}
      subtitle={native ? TEXTS.subtitle : undefined}
      testID="screen-settings-quick-ask"
    >
      {native ? (
        <>
          <SettingsSection title={TEXTS.once}>
            {native.openAssistantSettings ? <AssistantCard native={native} /> : <ShortcutCard />}
          </SettingsSection>
          <SettingsSection title={TEXTS.afterwards}>
            <Surface tone="grouped">
              <Text style={styles.body}>{TEXTS.howToAsk}</Text>
            </Surface>
          </SettingsSection>
        </>
      ) : (
        <Text style={styles.body}>{TEXTS.unsupported}</Text>
      )}
    </SettingsPage>
  );
}

function AssistantCard({ native }: { native: QuickAskModule }) {
  const [isAssistant, setAssistant] = useState(false);
  const [openedAt, setOpenedAt] = useState(0);

  useEffect(() => {
    const read = () => {
      const answer = native.isAssistant?.() ?? Promise.resolve(false);
      // If the system doesn't answer, the link to its settings stays visible.
      answer.catch(() => false).then(setAssistant);
    };
    read();
    const timer = setTimeout(read, openedAt && CHOICE_SETTLES_MS);
    const stopWatching = watchAppState((active) => {
      if (active) read();
    });
    return () => {
      clearTimeout(timer);
      stopWatching();
    };
  }, [native, openedAt]);

  const choose = async () => {
    await native.openAssistantSettings?.();
    setOpenedAt(Date.now());
  };
  return (
    <SetupCard title={TEXTS.becomeAssistant} body={TEXTS.howToBecome}>
      <Text style={styles.body} testID="quick-ask-assistant-state">
        {isAssistant ? TEXTS.isAssistant : TEXTS.isNotAssistant}
      </Text>
      <Button
        label={isAssistant ? TEXTS.chooseAgain : TEXTS.choose}
        action={choose}
        style={styles.button}
        testID="quick-ask-open-assistant"
      />
    </SetupCard>
  );
}

function ShortcutCard() {
  const { run, busy } = useAction();
  const addShortcut = async () => {
    await setUpQuickAsk();
    markQuickAskSetUp();
    await offerQuickAskShortcut(TEXTS.openWithShortcuts);
  };
  return (
    <SetupCard title={TEXTS.addShortcut} body={TEXTS.howToAdd}>
      <Button
        label={TEXTS.add}
        loading={busy}
        onPress={() => void run(addShortcut, { failureTitle: TEXTS.notAdded })}
        style={styles.button}
        testID="quick-ask-add-shortcut"
      />
    </SetupCard>
  );
}

function SetupCard({ title, body, children }: { title: string; body: string; children: ReactNode }) {
  return (
    <Surface tone="grouped" style={styles.card}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.body}>{body}</Text>
      {children}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[3] },
  title: { ...ui.type.body, ...semiBoldText() },
  body: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  button: { alignSelf: 'flex-start' },
}));
