/** The ideas of the persona in the address. */
import { router, useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { openPromptDraft } from '@/components/drafts/promptDraft';
import type { IsStillHere } from '@/components/navigation/notePlace';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { type Idea, ideaDraftText, ideasRpcTarget } from '@/sync/personas/ideas';
import { wobbaHomeHref } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { ideasPageStyles } from './ideasPageStyles';
import { OwnerPending } from './OwnerPending';
import { WobbaIdeas } from './WobbaIdeas';

export function IdeasScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const wobba = useWobbaStore(({ wobbas }) => wobbas.find((one) => one.id === id));
  const machineId = useStorage(
    ({ sessions }) => sessions.get(wobba?.mainThreadId ?? '')?.metadata?.machineId,
  );
  const localMachineId = useLocalMachineId();
  const target = ideasRpcTarget({
    sessionMachineId: machineId,
    localMachineId,
    hasLocalDaemon: hasLocalDaemon(),
  });

  /** This page was opened from the persona, so going back shows the draft there. */
  const leave = () =>
    router.canGoBack() ? router.back() : router.replace(wobbaHomeHref({ id, isDefault: false }));
  const draft = (idea: Idea, isHere: IsStillHere) => {
    const request = { machineId, prompt: ideaDraftText(idea), wobba: wobba ?? null, isHere };
    void openPromptDraft(request, { open: leave });
  };
  return (
    <View style={ideasPageStyles.page} testID="screen-wobba-ideas">
      <PageTopBar />
      {wobba && target ? (
        <WobbaIdeas ownerId={wobba.id} target={target} onAccepted={draft} />
      ) : (
        <OwnerPending />
      )}
    </View>
  );
}
