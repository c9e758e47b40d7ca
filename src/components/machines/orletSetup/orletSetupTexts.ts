/** The texts of the box's setup, which are the same in every language. */
export const ORLET_SETUP_TEXTS = {
  boxes: '附近的盒子',
  boxesHint: '盒子通电后约 30 秒出现在这里。名字和盒子背面贴纸上的一致。已经添加过、又联网的盒子不会出现。',
  searching: '正在搜索…',
  searchingHint: '手机靠近盒子一点',
  scannedBox: '二维码上的这台',
  newBox: '待设置',
  connecting: (name: string) => `正在连接 ${name}…`,

  networks: (boxName: string) => `选择 ${boxName} 要连的 Wi-Fi`,
  networksHint: '只显示盒子能搜到的网络。',
  noNetworks: '盒子没有搜到 Wi-Fi',
  noNetworksHint: '点「重新搜索」再试一次',
  openNetwork: '开放网络',
  securedNetwork: (signal: number) => `加密 · 信号 ${signal}%`,
  rescan: '重新搜索',
  rescanning: '正在重新搜索…',

  passwordOf: (ssid: string) => `「${ssid}」的密码`,
  password: 'Wi-Fi 密码',
  otherNetwork: '换一个网络',
  join: '连接',
  joining: (ssid: string) => `盒子正在连接「${ssid}」，大约 10 秒…`,
  notJoined: (ssid: string, reason: string) => `盒子没能连上「${ssid}」：${reason}`,
  maybeWrongPassword: '密码可能不对',

  preparing: '盒子正在准备登录请求…',
  approving: '正在把盒子添加到你的账号…',
  signInFirst: '请先登录 Norvo 账号，再添加盒子',
  noRequest: '盒子没能发起登录：',
  notSignedIn: '盒子登录失败：',

  done: '盒子已添加到你的账号',
  alreadyBound: '这台盒子已经添加过了',
  joined: (ssid: string, ip: string) => `已连上「${ssid}」${ip && `，地址 ${ip}`}`,
  whereToFind: '在「设置 ▸ 机器管理」里可以看到它',
  finish: '完成',

  otherBox: '换一台盒子',
  retry: '重试',
  openSettings: '去设置',
};
