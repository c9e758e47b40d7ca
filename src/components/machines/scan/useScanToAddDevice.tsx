/** Lets a device into the account by the code that it shows. These texts are the same in every language. */
import { type ReactNode, useState } from 'react';
import { useConnectTerminal } from '@/auth/account/useConnectTerminal';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { Modal } from '@/modal';
import { parseScanTarget } from './scanTarget';

/** The screen mounts `scanner`. */
export function useScanToAddDevice(): { open: () => void; scanner: ReactNode } {
  const [visible, setVisible] = useState(false);
  const { processAuthUrl } = useConnectTerminal();

  const approve = async (url: string) => {
    const confirmed = await Modal.confirm(
      '登录到这台设备？',
      '确认后，显示这个二维码的电脑或设备将登录到你当前的 Norvo 账号。只扫描你自己电脑上的二维码。',
      { confirmText: '确认登录', cancelText: '取消' },
    );
    if (confirmed && (await processAuthUrl(url))) Modal.alert('已确认', '电脑上会自动完成登录。');
  };

  const onScanned = (text: string) => {
    setVisible(false);
    const target = parseScanTarget(text);
    switch (target.kind) {
      case 'terminal':
        return void approve(target.url);
      case 'login-handoff':
        return Modal.alert(
          '这台手机已登录',
          '这个二维码用于在未登录的手机上登录。请在要登录的手机的 Norvo 登录页点「扫电脑二维码登录」。',
        );
      case 'unknown':
        return Modal.alert('无法识别的二维码', '请扫描设备上贴的 Norvo 二维码。');
    }
  };

  return {
    open: () => setVisible(true),
    scanner: (
      <QRScannerModal
        visible={visible}
        title="扫码添加设备"
        hint="对准电脑或设备上的 Norvo 二维码"
        onScanned={onScanned}
        onClose={() => setVisible(false)}
      />
    ),
  };
}
