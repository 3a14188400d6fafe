import { SwitchRow, useAction } from '../ui';
import { saveBlocked } from './friendship';

interface ServerSwitchProps {
  label: string;
  value: boolean;
  save(value: boolean): Promise<void>;
  failure: string;
}

export function ServerSwitch({ label, value, save, failure }: ServerSwitchProps) {
  const change = useAction(save, { failure });
  return <SwitchRow label={label} value={value} onValueChange={change.run} />;
}

interface BlockSwitchProps {
  userId: string;
  isBlocked: boolean;
  onSaved?(): void;
}

export const BlockSwitch = ({ userId, isBlocked, onSaved }: BlockSwitchProps) => (
  <ServerSwitch
    label="加入黑名单"
    value={isBlocked}
    save={isOn => saveBlocked(userId, isOn).then(onSaved)}
    failure={isBlocked ? '移除黑名单失败' : '加入黑名单失败'}
  />
);
