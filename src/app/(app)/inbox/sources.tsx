export { InboxSourcesRedirect as default } from '@/components/inbox/InboxPage';
