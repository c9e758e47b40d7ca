export { IdeasTabScreen as default } from '@/components/wobba/ideas/IdeasTabScreen';
