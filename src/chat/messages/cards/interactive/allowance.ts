/** How much more one card may draw. It is a single row of the list, so all of it is drawn at once. */
export class Allowance {
  /** Elements, options, cells and the like, all counted together. */
  private pieces = 600;
  private markdownCharacters = 8_000;

  /** As much of the list as there is room for. */
  take<Item>(list: readonly Item[]): Item[] {
    const taken = list.slice(0, this.pieces);
    this.pieces -= taken.length;
    return taken;
  }

  /** Markdown becomes many views, plain text only one. */
  mayFormat({ length }: string): boolean {
    if (length > this.markdownCharacters) return false;
    this.markdownCharacters -= length;
    return true;
  }
}
