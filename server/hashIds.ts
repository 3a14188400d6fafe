/** The short form of an id, for QR codes: people see it, so it isn't the number that appears elsewhere. */
export const toHashId = (id: string): string => BigInt(id).toString(36);

export function fromHashId(hashId: string): string | undefined {
  if (!/^[0-9a-z]{12,13}$/.test(hashId)) return undefined;
  return String(
    [...hashId].reduce((id, digit) => id * 36n + BigInt(Number.parseInt(digit, 36)), 0n),
  );
}
