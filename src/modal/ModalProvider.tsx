/** Holds the open dialogs and draws them over the app, each above the earlier ones, which keep their state. */
import {
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  use,
  useEffect,
  useLayoutEffect,
  useState,
} from 'react';
import { errorText } from '@/utils/errorText';
import { firstScreen } from '@/utils/firstScreen';
import { frontendLog } from '@/utils/tauri';
import type { DrawnModal } from './DrawnModal';
import { Modal, type ModalConfig, type ModalRequest } from './modalManager';

type ModalContextValue = {
  /** Oldest first. */
  state: { modals: readonly ModalConfig[] };
  /** Returns the id of the new entry. */
  showModal: (request: ModalRequest) => string;
  hideModal: (id: string) => void;
  hideAllModals: () => void;
};

const ModalContext = createContext<ModalContextValue | null>(null);

export function useModal(): ModalContextValue {
  const value = use(ModalContext);
  if (!value) throw new Error('useModal must be used within a ModalProvider');
  return value;
}

export function ModalProvider({ children }: { children: ReactNode }) {
  const [modals, setModals] = useState<readonly ModalConfig[]>([]);
  const [actions] = useState(() => stackActions(setModals));
  const { showModal, hideModal, hideAllModals } = actions;
  const Dialog = useDialogDrawing(modals.length > 0, hideAllModals);

  // A layout effect, because the first screens may open a dialog in their effects.
  useLayoutEffect(
    () => Modal.setFunctions(showModal, hideModal, hideAllModals),
    [showModal, hideModal, hideAllModals],
  );

  return (
    <ModalContext value={{ state: { modals }, ...actions }}>
      {children}
      {Dialog &&
        modals.map((modal) => <Dialog key={modal.id} config={modal} onClose={() => hideModal(modal.id)} />)}
    </ModalContext>
  );
}

function stackActions(
  setModals: Dispatch<SetStateAction<readonly ModalConfig[]>>,
): Omit<ModalContextValue, 'state'> {
  return {
    showModal: (request) => {
      const id = Modal.generateId();
      setModals((modals) => [...modals, { ...request, id }]);
      return id;
    },
    hideModal: (id) => {
      setModals((modals) => modals.filter((modal) => modal.id !== id));
      Modal.dismiss(id);
    },
    hideAllModals: () => {
      setModals([]);
      Modal.dismissAll();
    },
  };
}

/** The React compiler can't compile a hook that holds an `import()`. */
const importDialogs = () => import('./DrawnModal');

/** The code of the dialogs loads after the first screen, or at once when a dialog is needed earlier. */
function useDialogDrawing(needed: boolean, giveUp: () => void): typeof DrawnModal | null {
  const [drawing, setDrawing] = useState<{ Dialog: typeof DrawnModal } | null>(null);
  const isMissing = drawing === null;
  useEffect(() => {
    if (!isMissing) return;
    const load = () =>
      importDialogs().then(
        ({ DrawnModal: Dialog }) => setDrawing({ Dialog }),
        (error) => {
          if (!needed) return;
          // Nobody could answer a dialog that can't be drawn.
          frontendLog(`[modal] dialogs did not load: ${errorText(error)}`, 'warn');
          giveUp();
        },
      );
    if (needed) void load();
    else void firstScreen().then(load);
  }, [isMissing, needed, giveUp]);
  return drawing?.Dialog ?? null;
}
