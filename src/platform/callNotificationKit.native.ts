import { AppRegistry, Platform } from 'react-native';
import type { CallNotificationKit } from './callNotificationKit';

/** The service starts the task of this name, without which JavaScript's timers stand still in the background. */
const SERVICE_TASK = 'audio-service';

type PressListener = Parameters<CallNotificationKit['onPress']>[0];

/**
 * The recorder's library has the notification of a running call, with the service that keeps the call going. It has
 * none that rings: an incoming call is announced by the server's push notification, and in the app itself.
 */
function recorderKit(): CallNotificationKit {
  let onPress: PressListener | null = null;
  let hangupPress = '';
  let isShown = false;
  const taskEnds: (() => void)[] = [];
  /** Loaded with the first call, because the library starts its native part as it loads. */
  let loading: ReturnType<typeof load> | undefined;
  const load = async () => {
    const { RecordingNotificationManager } = await import('react-native-audio-api');
    RecordingNotificationManager.addEventListener('recordingNotificationStop', () =>
      onPress?.({ id: hangupPress, data: {} }),
    );
    return RecordingNotificationManager;
  };
  return {
    display: async ({ title, body, smallIcon, buttons: [hangup], countsFrom, keepsMicrophone }) => {
      if (!keepsMicrophone || !hangup) return;
      hangupPress = hangup.pressId;
      isShown = true;
      loading ??= load();
      await (await loading).show({
        title,
        contentText: body,
        smallIconResourceName: smallIcon,
        usesChronometer: countsFrom !== undefined,
        showStopAction: true,
        stopActionTitle: hangup.title,
        // Without a title there is no such button, which would end the service.
        pauseActionTitle: '',
      });
    },
    registerForegroundService: (task) =>
      AppRegistry.registerHeadlessTask(SERVICE_TASK, () => async () => {
        // The call may have ended before its service was up.
        if (isShown) await Promise.race([task(), new Promise<void>((resolve) => taskEnds.push(resolve))]);
      }),
    stopForegroundService: async () => {
      isShown = false;
      for (const end of taskEnds.splice(0)) end();
      await (await loading)?.hide();
    },
    onPress: (listener) => {
      onPress = listener;
      return () => {
        onPress = null;
      };
    },
    // The library does all this by itself, or needs none of it.
    createChannel: async () => {},
    cancel: async () => {},
    onBackgroundPress: () => {},
    initialPress: async () => null,
  };
}

export const loadNotifyKit = (): CallNotificationKit | null =>
  Platform.OS === 'android' ? recorderKit() : null;
