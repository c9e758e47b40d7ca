export { type CustomFrameProps, registerCustomFrame } from './customFrames';
export { ModalProvider, useModal } from './ModalProvider';
export { Modal, type ModalButtonSpec, type ModalConfig } from './modalManager';
