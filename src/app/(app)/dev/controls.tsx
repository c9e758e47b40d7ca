export { ControlsPage as default } from '@/components/dev/ControlsPage';
