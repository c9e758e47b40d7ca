export { TerminalConnectScreen as default } from '@/components/machines/terminal/TerminalConnectScreen';
