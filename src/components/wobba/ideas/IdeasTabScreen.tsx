/**
 * The ideas of any persona, starting with the one that was open last. It is a tab of the phone's home, and
 * also a page.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { draftTargetWobba, openPromptDraft } from '@/components/drafts/promptDraft';
import { NoMachinePage } from '@/components/machines/readiness/NoMachinePage';
import { useMachineOnboardingState } from '@/components/machines/readiness/useMachineOnboardingState';
import { useWobbaTabBarInset } from '@/components/navigation/tabBarInset';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { ChoiceButton } from '@/components/ui/popover/ChoiceButton';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { ideaDraftText, ideasRpcTarget } from '@/sync/personas/ideas';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ideasPageStyles } from './ideasPageStyles';
import { OwnerPending } from './OwnerPending';
import { WobbaIdeas } from './WobbaIdeas';

export function IdeasTabScreen() {
  const { bottom } = useSafeAreaInsets();
  const tabBarInset = useWobbaTabBarInset();
  const wobbas = useWobbaStore((state) => state.wobbas);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const latest = useWobbaStore(draftTargetWobba);
  const wobba = wobbas.find(({ id }) => id === chosenId) ?? latest;
  const machineId = useWobbaMachineId();
  const localMachineId = useLocalMachineId();
  const target = ideasRpcTarget({
    sessionMachineId: machineId,
    localMachineId,
    hasLocalDaemon: hasLocalDaemon(),
  });
  if (useMachineOnboardingState() === 'needs-machine') {
    return (
      <NoMachinePage title={t('i18nWobba.ideas')} purpose={t('i18nWobba.ideasHint')} testID="screen-ideas" />
    );
  }
  return (
    <View style={ideasPageStyles.page} testID="screen-ideas">
      <PageTopBar />
      {wobba && target ? (
        <WobbaIdeas
          ownerId={wobba.id}
          target={target}
          bottomClear={bottom + tabBarInset}
          onAccepted={(idea, isHere) => {
            void openPromptDraft({ machineId, prompt: ideaDraftText(idea), wobba, isHere });
          }}
        >
          {wobbas.length > 1 && (
            <View style={ideasPageStyles.owner}>
              <ChoiceButton
                icon="person-outline"
                label={wobba.name}
                choices={wobbas.map(({ id, name }) => ({ key: id, label: name }))}
                chosen={wobba.id}
                onChoose={setChosenId}
                testID="ideas-owner"
              />
            </View>
          )}
        </WobbaIdeas>
      ) : (
        <OwnerPending />
      )}
    </View>
  );
}
