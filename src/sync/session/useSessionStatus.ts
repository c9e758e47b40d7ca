import { useMemo } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { t, useLanguage } from '@/text';
import { inkOf } from '@/theme/ink';
import type { ThemeColors } from '@/theme/themeTypes';
import { nowOf } from '@/utils/otherClocks';
import type { Session } from '../store/types';
import { sessionBusyWord } from './busyWords';
import { type CompressionInfo, resolveCompressionInfo } from './contextUsage';
import { resolveSessionRuntimeState, type SessionRuntimeState } from './runtimeState';
import { formatLastSeen } from './sessionPresentation';

export type SessionStatus = Pick<SessionRuntimeState, 'state' | 'isBusy' | 'backgroundRunCount'> & {
  isConnected: boolean;
  statusText: string;
  /** A session that only waits for its user needs no status line. */
  shouldShowStatus: boolean;
  /** Of the text. */
  statusColor: string;
  statusDotColor: string;
  isPulsing: boolean;
  compressionInfo: CompressionInfo | null;
};

const PERMISSION_COLOR = '#FF9500';
const THINKING_COLOR = '#007AFF';
const ONLINE_COLOR = '#34C759';

export function useSessionStatus(session: Session): SessionStatus {
  // "Last seen" goes on with the clock, and `activeAt` is written in place: the compiler would notice neither.
  'use no memo';
  const language = useLanguage();
  const { theme } = useUnistyles();
  const runtime = resolveSessionRuntimeState(session);

  const { contextTokens, contextWindowTokens, autoCompactTokenLimit, compressionThreshold, latestUsage } =
    session;
  // The value keeps its identity, so that rows that show the usage don't render again.
  const compressionInfo = useMemo(() => {
    const info = resolveCompressionInfo(
      { contextTokens, contextWindowTokens, autoCompactTokenLimit, compressionThreshold, latestUsage },
      theme.colors.status.default,
    );
    return info && { ...info, color: inkOf(info.color, theme.colors) };
  }, [
    contextTokens,
    contextWindowTokens,
    autoCompactTokenLimit,
    compressionThreshold,
    latestUsage,
    theme.colors,
  ]);

  const { text, color, isPulsing } = statusLook(session, runtime, language, theme.colors.status);
  return {
    state: runtime.state,
    isBusy: runtime.isBusy,
    backgroundRunCount: runtime.backgroundRunCount,
    isConnected: runtime.state !== 'disconnected',
    statusText: text,
    shouldShowStatus: runtime.state !== 'waiting',
    statusColor: inkOf(color, theme.colors),
    statusDotColor: color,
    isPulsing,
    compressionInfo,
  };
}

function statusLook(
  session: Session,
  { state, backgroundRunCount: count }: SessionRuntimeState,
  language: string,
  colors: ThemeColors['status'],
): { text: string; color: string; isPulsing: boolean } {
  switch (state) {
    case 'disconnected': {
      const time = formatLastSeen(session.activeAt, false, nowOf(session.metadata?.machineId));
      return { text: t('status.lastSeen', { time }), color: colors.disconnected, isPulsing: false };
    }
    case 'permission_required':
      return { text: t('status.permissionRequired'), color: PERMISSION_COLOR, isPulsing: true };
    case 'thinking':
      return { text: sessionBusyWord(language, session.id), color: THINKING_COLOR, isPulsing: true };
    case 'compressing':
      return { text: t('status.compressing'), color: colors.default, isPulsing: true };
    case 'background':
      return { text: t('status.backgroundRunning', { count }), color: colors.default, isPulsing: false };
    case 'waiting':
      return { text: t('status.online'), color: ONLINE_COLOR, isPulsing: false };
  }
}
