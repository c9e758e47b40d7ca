export { ModalProvider, useModal } from './ModalProvider';
export { Modal } from './modalManager';
