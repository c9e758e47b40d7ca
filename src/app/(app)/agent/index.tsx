export { AgentListView as default } from '@/components/skills/agents/AgentListView';
