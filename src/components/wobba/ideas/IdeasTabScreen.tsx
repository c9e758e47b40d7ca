/** The ideas of the persona that was open last. It is a tab of the phone's home, and also a page. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { draftTargetWobba, openPromptDraft } from '@/components/drafts/promptDraft';
import { useWobbaTabBarInset } from '@/components/navigation/tabBarInset';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { ideaDraftText, ideasRpcTarget } from '@/sync/personas/ideas';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { ideasPageStyles } from './ideasPageStyles';
import { OwnerPending } from './OwnerPending';
import { WobbaIdeas } from './WobbaIdeas';

export function IdeasTabScreen() {
  const { bottom } = useSafeAreaInsets();
  const tabBarInset = useWobbaTabBarInset();
  const wobba = useWobbaStore(draftTargetWobba);
  const machineId = useWobbaMachineId();
  const localMachineId = useLocalMachineId();
  const target = ideasRpcTarget({
    sessionMachineId: machineId,
    localMachineId,
    hasLocalDaemon: hasLocalDaemon(),
  });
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
        />
      ) : (
        <OwnerPending />
      )}
    </View>
  );
}
