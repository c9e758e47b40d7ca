export { QuickAskRoute as default } from '@/components/quickAsk/QuickAskScreen';
