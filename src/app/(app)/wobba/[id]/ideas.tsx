export { IdeasScreen as default } from '@/components/wobba/ideas/IdeasScreen';
