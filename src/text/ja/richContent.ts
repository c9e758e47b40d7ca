/*
 * Provides the Japanese wording for interactive widgets inside conversations, for the prompt shown
 * before something runs on the user's computer, and for markdown and image messages.
 */
import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

/**
 * The keys under `rejected` are hyphenated reason codes, so they need quotes and bracket access.
 * They must stay identical to the codes the lookup uses; only the text is translatable.
 */
export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'インタラクティブウィジェット',
    generating: '生成中…',
    unfinished: '完成する前に停止しました',
    tapToRun: 'タップして実行',
    rerun: 'もう一度実行',
    // Shows the script's own message untranslated after a full-width colon.
    scriptError: ({ message }) => `スクリプトエラー：${message}`,
    confirmTitle: 'これをエージェントに送信しますか？',
    confirmSend: '送信',
    confirmCancel: 'キャンセル',
    openAddress: 'このアドレスを開きますか？',
    // Names the host so the user can see where the image would come from before loading it.
    loadImage: ({ host }) => `${host} から画像を読み込む`,
    copyAsPrompt: 'プロンプトとしてコピー',
    copied: 'コピーしました。会話に貼り付けてください',
    copyFailed: 'コピーに失敗しました',
    noMachineCalls: 'お使いのコンピューターを使えるのは、エージェントが会話で表示したものだけです。',
    noOriginSession: 'このファイルの元の会話がここにはないため、結果はコピーのみできます。',
    leftPage: 'ページが別のアドレスを開こうとしたため、閉じました。',
    stoppedPage: 'ページがアプリに負荷をかけすぎたため、停止しました。',
    pageTookKeyboard: 'ページがキーボードを奪い続けたため、停止しました。',
    rejected: {
      'no-gesture': '無視しました：ページがクリックやキー操作なしに送信しようとしました。',
      'rate-limited': '無視しました：送信が速すぎます（1秒に1回まで）。',
      'budget-exhausted': 'このウィジェットは送信回数の上限に達しました。',
      'invalid-payload': '無視しました：ページが無効または大きすぎるデータを送信しました。',
    },
    submittedTitle: '送信済み',
    submittedFromWidget: '以前の返信のウィジェットから',
    // から attaches directly to the path without a space: "a.html" gives "a.htmlから".
    submittedFromFile: ({ path }) => `${path}から`,
  },
  machineCall: {
    title: 'お使いのコンピューターで実行しますか？',
    fromOutside: 'アプリの外部のリンクが要求しています。',
    computer: 'コンピューター',
    action: '操作',
    againForTool: '今後確認しない場合、アプリを閉じるまで、この会話はどのような値でもこのツールを使えます。',
    againForCall: '今後確認しない場合、アプリを閉じるまで、まったく同じ値のときだけ確認を省きます。',
  },
  markdown: {
    codeCopied: 'コードをクリップボードにコピーしました',
    copyFailed: 'コードをコピーできませんでした',
    mermaidRenderFailed: 'mermaid の図を描画できませんでした',
  },
  images: {
    expired: '画像の有効期限が切れました',
    zoomHint: 'スクロールで拡大・縮小 · ダブルクリックで 3 倍',
  },
};
