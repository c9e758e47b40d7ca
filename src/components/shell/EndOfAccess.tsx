import { useLayoutEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { closeMessageSelection } from '@/components/chat/selection/messageSelectionStore';
import { closeImagePreview } from '@/components/media/openImagePreview';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { dismissToast } from '@/components/ui/toast/toastPresenter';
import { Modal } from '@/modal';

/**
 * Closes what lies over the screens as soon as their account's sign-in has ended. The sign-in page then takes the place of
 * the screens, and anybody may read it.
 */
export function EndOfAccess() {
  const { hasAppAccess } = useAuth();
  useLayoutEffect(() => {
    if (!hasAppAccess) return;
    return () => {
      Modal.hideAll();
      ContextMenu.close();
      dismissToast();
      closeImagePreview();
      closeMessageSelection();
    };
  }, [hasAppAccess]);
  return null;
}
