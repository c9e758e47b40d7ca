export { TerminalScreen as default } from '@/components/machines/terminal/TerminalScreen';
