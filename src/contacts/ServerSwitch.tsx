import { useState } from 'react';
import { SwitchRow, useAction } from '../ui';
import { saveBlocked } from './friendship';

interface ServerSwitchProps {
  label: string;
  value: boolean;
  save(value: boolean): Promise<unknown>;
  failure: string;
}

/** Shows the new value while it is being saved, and the old one again when that fails. */
export function ServerSwitch({ label, value, save, failure }: ServerSwitchProps) {
  const [wanted, setWanted] = useState(value);
  const change = useAction(
    (isOn: boolean) => {
      setWanted(isOn);
      return save(isOn);
    },
    { failure },
  );
  return (
    <SwitchRow label={label} value={change.isBusy ? wanted : value} onValueChange={change.run} />
  );
}

interface BlockSwitchProps {
  userId: string;
  isBlocked: boolean;
  /** Until this is done too, the switch shows the new value. */
  onSaved?(): Promise<unknown>;
}

export const BlockSwitch = ({ userId, isBlocked, onSaved }: BlockSwitchProps) => (
  <ServerSwitch
    label="加入黑名单"
    value={isBlocked}
    save={isOn => saveBlocked(userId, isOn).then(onSaved)}
    failure={isBlocked ? '移除黑名单失败' : '加入黑名单失败'}
  />
);
