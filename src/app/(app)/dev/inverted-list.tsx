export { InvertedListTest as default } from '@/components/dev/invertedList/InvertedListTest';
