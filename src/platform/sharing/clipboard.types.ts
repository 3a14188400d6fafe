export interface Clipboard {
  getText(): Promise<string>;
  /**
   * With a text that is still on its way, to be called as long as the press counts: some browsers take
   * nothing later. Rejects as the text does.
   */
  setText(text: string | Promise<string>): Promise<void>;
}
