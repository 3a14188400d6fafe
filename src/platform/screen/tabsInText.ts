import { device } from '../system/device';

/** Android ends a tab every 20 pixels of the screen: the columns of a pasted table would touch. */
export const withWideTabs = (text: string): string =>
  device.os === 'android' ? text.replaceAll('\t', '\u2003') : text;
