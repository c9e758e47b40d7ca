import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: '互動式小工具',
    generating: '正在產生…',
    unfinished: '尚未完成就已停止',
    tapToRun: '點擊執行',
    rerun: '重新執行',
    scriptError: ({ message }) => `指令碼錯誤：${message}`,
    confirmTitle: '要傳給 agent 嗎？',
    confirmSend: '傳送',
    confirmCancel: '取消',
    openAddress: '開啟這個網址嗎？',
    loadImage: ({ host }) => `從 ${host} 載入圖片`,
    copyAsPrompt: '複製為 prompt',
    copied: '已複製，貼到對話裡即可',
    copyFailed: '複製失敗',
    noMachineCalls: '只有 Agent 在對話中顯示的內容才能使用你的電腦。',
    noOriginSession: '這個檔案在這裡沒有來源對話，結果只能複製。',
    leftPage: '這個頁面試圖開啟其他網址，已被關閉。',
    stoppedPage: '這個頁面讓應用程式負荷過重，已被停止。',
    pageTookKeyboard: '這個頁面不斷搶占鍵盤，已被停止。',
    rejected: {
      'no-gesture': '已忽略：頁面在沒有點擊或按鍵時嘗試傳送。',
      'rate-limited': '已忽略：傳送太快（每秒最多一次）。',
      'budget-exhausted': '這個小工具的傳送次數已用完。',
      'invalid-payload': '已忽略：頁面傳送的資料無效或過大。',
    },
    submittedTitle: '已送出',
    submittedFromWidget: '來自先前回覆裡的小工具',
    submittedFromFile: ({ path }) => `來自 ${path}`,
  },
  machineCall: {
    title: '要在你的電腦上執行嗎？',
    fromOutside: '應用程式外部的連結要求執行此操作。',
    computer: '電腦',
    action: '操作',
    againForTool: '選擇不再詢問後，在關閉應用程式之前，這個對話可以用任意值使用這個工具。',
    againForCall: '選擇不再詢問後，在關閉應用程式之前，僅對完全相同的值有效。',
  },
  markdown: {
    codeCopied: '程式碼已複製到剪貼簿',
    copyFailed: '無法複製程式碼',
    mermaidRenderFailed: 'mermaid 圖表繪製失敗',
  },
  images: { expired: '圖片已過期', zoomHint: '捲動縮放 · 按兩下放大 3 倍' },
};
