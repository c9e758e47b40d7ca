export { ToastHost as LayerToasts } from '@/components/ui/toast/ToastHost';
