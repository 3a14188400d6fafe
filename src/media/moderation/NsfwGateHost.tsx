import { useCallback, useEffect, useState } from 'react';
import { Classifier } from '../../platform/recognition/classifier';
import { nsfwWebViewHost as channel } from './channel';
import { offerClassifier } from './demand';

/** Where the classifier runs once it is needed. Nothing of it shows. */
export function NsfwGateHost() {
  const [isNeeded, setIsNeeded] = useState(false);
  useEffect(() => offerClassifier(() => setIsNeeded(true)), []);
  useEffect(() => (isNeeded ? channel.detach : undefined), [isNeeded]);
  // The next picture tries again.
  const giveUp = useCallback(() => setIsNeeded(false), []);
  if (!isNeeded) return null;
  return <Classifier onStart={channel.attach} onMessage={channel.handleMessage} onError={giveUp} />;
}
