export { AgentDetailPage as default } from '@/components/skills/agents/AgentDetailPage';
