import { AccessibilityInfo } from 'react-native';

let isMotionReduced = false;
const follow = (isReduced: boolean) => {
  isMotionReduced = isReduced;
};
AccessibilityInfo.isReduceMotionEnabled().then(follow, () => {});
AccessibilityInfo.addEventListener('reduceMotionChanged', follow);

/** For what slides with controls on it: no time at all where the system asks for less motion. */
export const slideTime = (milliseconds: number) => (isMotionReduced ? 0 : milliseconds);
