/**
 * Names and pictures travel in other people's messages and lists. One without bounds would make
 * their pages too large to be sent.
 */
import { LONGEST_NAME } from '../../src/core/textLimits';
import { isHttpUrl } from '../../src/core/webAddress';
import { Refusal } from '../replies';

const LONGEST_ADDRESS = 2_000;

export function checkName(name: string, longest = LONGEST_NAME): string {
  if (name.length > longest) throw new Refusal('000400', '名称过长');
  return name;
}

/** Other phones show it: a path would make them show a file of their own. */
export function checkAvatar(address: string): string {
  if (!isHttpUrl(address) || address.length > LONGEST_ADDRESS) {
    throw new Refusal('000205', '头像地址不正确');
  }
  return address;
}
