/** Whether a text is an address on the network. Schemes are compared without regard to letter case. */
export const isHttpUrl = (text: string | null | undefined): text is string =>
  /^https?:\/\//i.test(text ?? '');

/** Pictures and files on this device: a file, a picked item, a blob or data in the address itself. */
export const isLocalUrl = (text: string | null | undefined): text is string =>
  /^(file|content|ph|asset|blob|data):/i.test(text ?? '');
