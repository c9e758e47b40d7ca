/** A loaded conversation below its header. An instance always belongs to the same session. */
import { useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { isSecretNext } from '@/attention/nextSecret';
import { useIsCompactDisplay } from '@/components/chat/displayMode';
import { focusComposer } from '@/components/decisions/inlineChoiceComposerStore';
import { onDemand } from '@/components/ui/onDemand';
import { useWobbaGlassTopInset } from '@/components/wobba/glassTopInset';
import { isRunningOnMac } from '@/hooks/useDeviceClass';
import { useLostFocus } from '@/hooks/useLostFocus';
import { useStrayLetters } from '@/hooks/useStrayLetters';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import type { Session } from '@/sync/store/types';
import { ui } from '@/theme/sizeTokens';
import { AgentContentView } from '../AgentContentView';
import { useCallSessionView } from '../calls/useCallSessionView';
import { ConversationComposer } from '../composer/ConversationComposer';
import { useSessionControls } from '../controls/useSessionControls';
import { useSessionModels } from '../controls/useSessionModels';
import { goBackOrHome } from '../header/goBackOrHome';
import { useSessionTopChrome, useSessionTopOverlayHeight } from '../header/useSessionTopChrome';
import { SessionContextRail } from '../rail/SessionContextRail';
import { LandscapeBackButton, PaneCloseButton } from './BodyControls';
import { CliUpdateNotice, useNeedsCliUpdate } from './CliUpdateNotice';
import { StarterTitle } from './StarterTitle';
import { TranscriptArea } from './TranscriptArea';
import { useContextRail } from './useContextRail';
import { useSessionBodyLifecycle } from './useSessionBodyLifecycle';
import { useTranscriptView } from './useTranscriptView';

const callViews = () => import('../calls/CallSession');
const CallSessionRecord = onDemand(async () => (await callViews()).CallSessionRecord);
const CallSessionReadOnlyBar = onDemand(async () => (await callViews()).CallSessionReadOnlyBar);

const StarterSuggestions = onDemand(async () => (await import('./StarterSuggestions')).StarterSuggestions);

export type ThreadSessionLoadedProps = {
  session: Session;
  /** The conversation shows in a side pane or inside another panel, without a header. */
  paneMode?: boolean;
  /** In `paneMode`, shows a button that closes the pane. */
  paneClose?: boolean;
  /** The action of the back button on a phone in landscape. Null if the page shows another control there. */
  onBack?: (() => void) | null;
  /** The persona's name, used if its record isn't loaded. */
  wobbaName?: string;
  /** The reason why nothing can be sent. */
  readOnlyReason?: string;
  /** Called with whether the context rail is visible, at the start and at every change. */
  onContextRailShown?: (shown: boolean) => void;
  /** Called with whether files are being dragged over the window. */
  onFilesOver: (over: boolean) => void;
};

export function ThreadSessionLoaded({
  session,
  paneMode = false,
  paneClose = true,
  onBack = goBackOrHome,
  wobbaName,
  readOnlyReason,
  onContextRailShown,
  onFilesOver,
}: ThreadSessionLoadedProps) {
  const { id: sessionId, metadata } = session;
  useSessionBodyLifecycle(session);
  const isCompact = useIsCompactDisplay(sessionId, wobbaName);
  const mainWobbaName = useWobbaForMainThread(sessionId)?.name ?? wobbaName;
  // A persona's main conversation starts like a chat, and its threads start like any other work.
  const personaName = isCompact ? mainWobbaName : undefined;
  const models = useSessionModels(metadata?.machineId);
  const controls = useSessionControls(session, models, isCompact);
  const transcript = useTranscriptView(session, !!readOnlyReason);
  const call = useCallSessionView(session, transcript.hasMessages);
  const { showLandscapeBackButton } = useSessionTopChrome(paneMode);
  const needsCliUpdate = useNeedsCliUpdate(metadata) && !showLandscapeBackButton;
  const headerHeight = useSessionTopOverlayHeight(paneMode);

  const body = useRef<View>(null);
  const goOnWriting = () => {
    if (!isSecretNext(sessionId)) focusComposer(sessionId);
  };
  useLostFocus('keyboard', body, goOnWriting);
  // After a click, also one on the row of an archived thread, the user goes on writing.
  useLostFocus('pointer', paneMode ? body : null, goOnWriting);
  useStrayLetters(paneMode ? body : null, goOnWriting);

  // Null if no header covers the body.
  const glassInset = useWobbaGlassTopInset();
  const coveredTop = glassInset ?? 0;
  const isUnderGlass = glassInset !== null;
  const rail = useContextRail({ sessionId, paneMode, isUnderGlass, onShown: onContextRailShown });

  const showsCallRecord = call && !call.view.showTranscript && transcript.shows !== 'loading';
  const showsStarter = !call && transcript.shows === 'empty';
  const content = () => {
    if (showsCallRecord) return <CallSessionRecord view={call.view} />;
    if (showsStarter) return <StarterTitle wobbaName={personaName} />;
    return <TranscriptArea session={session} transcript={transcript} />;
  };

  return (
    <View ref={body} style={[styles.body, isRunningOnMac() && styles.aboveWindowEdge]}>
      <View style={[styles.column, transcript.shows !== 'list' && { paddingTop: coveredTop }]}>
        {transcript.shows !== 'list' && needsCliUpdate && <CliUpdateNotice metadata={metadata} />}
        <AgentContentView
          content={content()}
          coveredTop={transcript.shows === 'list' ? coveredTop : 0}
          input={
            call ? (
              <CallSessionReadOnlyBar {...call} />
            ) : (
              <ConversationComposer
                session={session}
                models={models}
                controls={controls}
                wobbaName={wobbaName}
                readOnlyReason={readOnlyReason}
                topObstruction={glassInset ?? headerHeight}
                onFilesOver={onFilesOver}
              />
            )
          }
          below={
            showsStarter && (personaName === undefined ? <StarterSuggestions session={session} /> : <View />)
          }
        />
      </View>
      {rail.isShown && (
        <SessionContextRail
          {...controls.rail}
          sessionId={sessionId}
          wobbaSurface={isCompact}
          top={rail.top}
          onClose={rail.close}
        />
      )}
      {paneMode && paneClose && <PaneCloseButton />}
      {showLandscapeBackButton && onBack && <LandscapeBackButton onPress={onBack} />}
    </View>
  );
}

const styles = StyleSheet.create({
  body: { flex: 1, flexDirection: 'row', minHeight: 0 },
  column: { flex: 1, minWidth: 0 },
  aboveWindowEdge: { paddingBottom: ui.space[8] },
});
