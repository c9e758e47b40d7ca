export { MCPScreen as default } from '@/components/settings/mcp/MCPScreen';
