import { useRef, useState } from 'react';

/**
 * For a switch whose value comes later than the tap: a phone's goes back at once when its value doesn't
 * follow the finger. So it shows as put, until the value has come or `save` resolves to false.
 */
export function useSwitch(value: boolean, save: (isOn: boolean) => Promise<boolean>) {
  const [put, setPut] = useState<{ isOn: boolean; over: boolean }>();
  const isSaving = useRef(false);
  if (put && put.over !== value) setPut(undefined);

  async function onValueChange(isOn: boolean): Promise<void> {
    if (isSaving.current) return;
    isSaving.current = true;
    setPut({ isOn, over: value });
    const isDone = await save(isOn);
    isSaving.current = false;
    if (!isDone) setPut(put);
  }
  return { value: put ? put.isOn : value, onValueChange };
}
