import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: '인터랙티브 위젯',
    generating: '생성 중…',
    unfinished: '완성되기 전에 중지되었습니다',
    tapToRun: '탭하여 실행',
    rerun: '다시 실행',
    scriptError: ({ message }) => `스크립트 오류: ${message}`,
    confirmTitle: '에이전트에게 보낼까요?',
    confirmSend: '보내기',
    confirmCancel: '취소',
    openAddress: '이 주소를 열까요?',
    loadImage: ({ host }) => `${host}에서 이미지 불러오기`,
    copyAsPrompt: '프롬프트로 복사',
    copied: '복사됨 — 대화에 붙여넣으세요',
    copyFailed: '복사 실패',
    noMachineCalls: '에이전트가 대화에서 보여 주는 것만 컴퓨터를 사용할 수 있습니다.',
    noOriginSession: '이 파일은 원래 대화가 여기에 없어 결과를 복사할 수만 있습니다.',
    leftPage: '페이지가 다른 주소를 열려고 하여 닫았습니다.',
    stoppedPage: '페이지가 앱에 과도한 부하를 주어 중지했습니다.',
    pageTookKeyboard: '페이지가 계속 키보드를 가로채어 중지했습니다.',
    rejected: {
      'no-gesture': '무시됨: 클릭이나 키 입력 없이 페이지가 보내려고 했습니다.',
      'rate-limited': '무시됨: 너무 빠르게 보냈습니다 (초당 최대 한 번).',
      'budget-exhausted': '이 위젯의 전송 한도에 도달했습니다.',
      'invalid-payload': '무시됨: 페이지가 올바르지 않거나 너무 큰 데이터를 보냈습니다.',
    },
    submittedTitle: '제출됨',
    submittedFromWidget: '이전 답장의 위젯에서 제출',
    submittedFromFile: ({ path }) => `출처: ${path}`,
  },
  machineCall: {
    title: '이 작업을 컴퓨터에서 실행하시겠습니까?',
    fromOutside: '앱 외부의 링크가 요청했습니다.',
    computer: '컴퓨터',
    action: '동작',
    againForTool:
      '다시 묻지 않도록 선택하면 앱을 닫을 때까지 이 대화에서 어떤 값으로든 이 도구를 사용할 수 있습니다.',
    againForCall: '다시 묻지 않도록 선택하면 앱을 닫을 때까지 정확히 이 값에만 적용됩니다.',
  },
  markdown: {
    codeCopied: '코드가 클립보드에 복사되었습니다',
    copyFailed: '복사하지 못했습니다',
    mermaidRenderFailed: '머메이드 다이어그램을 그리지 못했습니다',
  },
  images: { expired: '이미지가 만료되었습니다', zoomHint: '스크롤하여 확대/축소 · 더블 클릭하면 3×' },
};
