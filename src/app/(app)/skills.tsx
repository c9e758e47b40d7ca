export { SkillsPage as default } from '@/components/skills/SkillsPage';
