/** Whether a certificate's name stands for the host. A star is exactly one label, the first. */
export function isNameOf(host: string, name: string): boolean {
  const [wanted, given] = [host.toLowerCase(), name.toLowerCase()];
  const isNumber = /^[\d.]+$/.test(wanted);
  return given === wanted || (!isNumber && given === wanted.replace(/^[^.]+(?=\..+\.)/, '*'));
}
