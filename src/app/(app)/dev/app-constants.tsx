export { AppConstantsScreen as default } from '@/components/dev/diagnostics/AppConstantsScreen';
