export const machines = {
  deviceApproval: {
    confirmTitle: '登录到这台设备？',
    confirmMessage:
      '确认后，显示这个二维码的电脑或设备将登录到你当前的 Norvo 账号。只扫描你自己电脑上的二维码。',
    confirm: '确认登录',
    cancel: '取消',
    approvedTitle: '已确认',
    approvedMessage: '电脑上会自动完成登录。',
    handoffTitle: '这台手机已登录',
    handoffMessage:
      '这个二维码用于在未登录的手机上登录。请在要登录的手机的 Norvo 登录页点「扫电脑二维码登录」。',
    unknownTitle: '无法识别的二维码',
    unknownMessage: '请扫描设备上贴的 Norvo 二维码。',
  },
};
