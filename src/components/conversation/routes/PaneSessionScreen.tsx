import { useLocalSearchParams } from 'expo-router';
import { useAuth } from '@/auth/AuthContext';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { ThreadSessionPage } from '../page/ThreadSessionPage';

/** A conversation in a tab of the desktop's browser pane. */
export function PaneSessionScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  if (!useAuth().hasAppAccess) return <BrowserAuthEntry />;
  return <ThreadSessionPage key={id} id={id} presentation="pane" />;
}
