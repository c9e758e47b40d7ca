/** Opens dialogs from any code, inside a component or not. `ModalProvider` draws them. */
import { type ComponentType, createElement, type ReactElement } from 'react';
import { NATIVE_ALERT_MAX_BUTTONS, type NativeAlertButton, nativeAlert } from '@/platform/nativeAlert';
import { t } from '@/text';
import { outcomeUnknownWords } from '@/text/failureWords';
import { humanizeTransportMessage } from '@/utils/loadError';
import { revealHidden } from '@/utils/revealHidden';

export type ModalButtonSpec = NativeAlertButton;

type ConfirmOptions = {
  cancelText?: string;
  confirmText?: string;
  destructive?: boolean;
  /** Whether the question comes by itself, so that a press for something else could answer it. */
  isUnasked?: boolean;
};

type PromptOptions = {
  placeholder?: string;
  defaultValue?: string;
  cancelText?: string;
  confirmText?: string;
  inputType?: 'email-address' | 'numeric' | 'secure-text';
};

type Words = { title: string; message?: string };

export type ModalRequest =
  | ({ type: 'alert'; buttons?: readonly ModalButtonSpec[] } & Words)
  | ({ type: 'confirm' } & Words & ConfirmOptions)
  | ({ type: 'prompt' } & Words & PromptOptions)
  | {
      type: 'custom';
      /** Only identifies the dialog; `draw` renders it with its properties. */
      component: unknown;
      draw: (onClose: () => void) => ReactElement;
    };

/** One open dialog. */
export type ModalConfig = ModalRequest & { id: string };
export type ModalConfigOf<Type extends ModalConfig['type']> = Extract<ModalConfig, { type: Type }>;

type ShowModal = (request: ModalRequest) => string;

export class ModalManagerClass {
  private showModalFn: ShowModal | null = null;
  private hideModalFn: ((id: string) => void) | null = null;
  private hideAllModalsFn: (() => void) | null = null;
  private readonly confirmResolvers = new Map<string, (confirmed: boolean) => void>();
  private readonly promptResolvers = new Map<string, (text: string | null) => void>();
  private readonly closedListeners = new Map<string, () => void>();

  setFunctions(show: ShowModal, hide: (id: string) => void, hideAll: () => void): void {
    this.showModalFn = show;
    this.hideModalFn = hide;
    this.hideAllModalsFn = hideAll;
    // The dialogs of the previous provider are gone, and will not be answered.
    this.dismissAll();
  }

  generateId(): string {
    return Date.now().toString(36) + Math.random().toString(36).slice(2);
  }

  alert(title: string, message?: string, buttons?: readonly ModalButtonSpec[]): void {
    const words = outcomeUnknownWords(message ?? title) ?? {
      title,
      message: humanizeTransportMessage(message, t),
    };
    const fitsSystem = (buttons?.length ?? 0) <= NATIVE_ALERT_MAX_BUTTONS;
    if (nativeAlert && fitsSystem) nativeAlert(words.title, words.message, buttons);
    else this.showModalFn?.({ type: 'alert', ...words, buttons });
  }

  /** Resolves to true for the confirming button. */
  confirm(title: string, message?: string, options: ConfirmOptions = {}): Promise<boolean> {
    // The question may name things that somebody else has named.
    const words = { title: revealHidden(title), message: message && revealHidden(message) };
    return new Promise((resolve) => {
      if (nativeAlert) {
        const [cancel, confirm] = confirmButtons(options);
        nativeAlert(words.title, words.message, [
          { ...cancel, onPress: () => resolve(false) },
          { ...confirm, onPress: () => resolve(true) },
        ]);
        return;
      }
      const id = this.showModalFn?.({ type: 'confirm', ...words, ...options });
      if (id) this.confirmResolvers.set(id, resolve);
      else resolve(false);
    });
  }

  /**
   * The component also gets an `onClose` that closes the dialog. `onClosed` is called however it is closed. Returns the
   * dialog's id, or "" where none can be drawn.
   */
  show<Props extends object>({
    component,
    props,
    onClosed,
  }: {
    component: ComponentType<Props & { onClose: () => void }>;
    props: Props;
    onClosed?: () => void;
  }): string {
    const draw = (onClose: () => void) => createElement(component, { ...props, onClose });
    const id = this.showModalFn?.({ type: 'custom', component, draw }) ?? '';
    if (id && onClosed) this.closedListeners.set(id, onClosed);
    return id;
  }

  hide(id: string): void {
    this.hideModalFn?.(id);
  }

  hideAll(): void {
    this.hideAllModalsFn?.();
  }

  resolveConfirm(id: string, confirmed: boolean): void {
    this.confirmResolvers.get(id)?.(confirmed);
    this.confirmResolvers.delete(id);
  }

  resolvePrompt(id: string, text: string | null): void {
    this.promptResolvers.get(id)?.(text);
    this.promptResolvers.delete(id);
  }

  /** Settles the promises of a dialog that was closed without an answer. */
  dismiss(id: string): void {
    this.resolveConfirm(id, false);
    this.resolvePrompt(id, null);
    const onClosed = this.closedListeners.get(id);
    this.closedListeners.delete(id);
    onClosed?.();
  }

  dismissAll(): void {
    const waiting = [this.confirmResolvers, this.promptResolvers, this.closedListeners];
    for (const id of waiting.flatMap((listeners) => [...listeners.keys()])) this.dismiss(id);
  }

  /** The text as typed, or null when cancelled. */
  prompt(title: string, message?: string, options: PromptOptions = {}): Promise<string | null> {
    return new Promise((resolve) => {
      const id = this.showModalFn?.({ type: 'prompt', title, message, ...options });
      if (id) this.promptResolvers.set(id, resolve);
      else resolve(null);
    });
  }
}

export const Modal = new ModalManagerClass();

export function confirmButtons({
  cancelText,
  confirmText,
  destructive,
}: ConfirmOptions): [ModalButtonSpec, ModalButtonSpec] {
  return [
    { text: cancelText ?? t('common.cancel'), style: 'cancel' },
    { text: confirmText ?? t('common.ok'), style: destructive ? 'destructive' : 'default' },
  ];
}
