/** The share screens have one wording, whatever the interface language. */

import { formatAttachmentSize } from '@/sync/attachments/fileNames';
import { describeShare } from '@/sync/share/shareContent';
import { type ShareDraft, shareTotalBytes } from '@/sync/share/shareDraft';

export const SHARE_TEXTS = {
  sendTo: '发送到…',
  cancel: '取消',
  signIn: '登录后发送分享',
  unavailable: '这个版本不支持接收系统分享。',
  empty: '没有待发送的分享内容（可能已发送或已取消）。',
  noComputer: '电脑未连接，暂时无法选择 Wobba。',
  recipient: '发送给',
  backToList: '返回列表',
  message: '留言',
  messagePlaceholder: '留言（可选）',
  frozen: '重试会发给同一个对话、使用首次确认的留言，不会重复发送。',
  pickAnother: '换一个',
  send: '发送',
  sending: '正在发送…',
  retry: '重试发送',
  sent: '已发送',
  stay: '留在 Norvo',
} as const;

export const sendFailedText = (error: string) => `发送失败：${error}`;

export const returnToText = (source: string) => `返回${source}`;

/** Counts what a share contains. */
export function shareSummaryText(draft: Pick<ShareDraft, 'text' | 'files'>): string {
  const { links, images, files, note } = describeShare(draft);
  const parts = [
    links.length > 0 && `${links.length} 个链接`,
    images.length > 0 && `${images.length} 张图片`,
    files.length > 0 && `${files.length} 个文件`,
    note && '文字',
  ];
  const size = formatAttachmentSize(shareTotalBytes(draft));
  return parts.filter(Boolean).join(' · ') + (size ? `（共 ${size}）` : '');
}
