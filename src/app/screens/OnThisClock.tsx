import { Fragment, type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { onOtherTimeZone } from '../../core/device/timeZone';

interface Props {
  /** Asked after a journey: whether it must stay as it is. */
  isKept?(): boolean;
  children: ReactNode;
}

/** What shows times is drawn anew when the phone has come to another time zone. */
export function OnThisClock({ isKept, children }: Props) {
  const [journeys, setJourneys] = useState(0);
  const draw = useEffectEvent(() => {
    if (!isKept?.()) setJourneys(journeys + 1);
  });
  useEffect(() => onOtherTimeZone(() => draw()), []);
  return <Fragment key={journeys}>{children}</Fragment>;
}
