/** What comes from other programs and goes to them. */
import type { Editor } from '@tiptap/core';
import type { Fragment } from '@tiptap/pm/model';
import { carryOut } from './commands';

/** An iPhone would put in addresses that end with this page, and nobody would see the pictures again. */
export function insertPictures(editor: Editor, pasted: DataTransfer | null): boolean {
  const pictures = [...(pasted?.files ?? [])].filter(({ type }) => type.startsWith('image/'));
  insert(editor, pictures);
  return pictures.length > 0;
}

function insert(editor: Editor, [picture, ...others]: File[]): void {
  if (!picture) return;
  const reader = new FileReader();
  reader.onload = () => {
    carryOut(editor, { type: 'set-image', payload: String(reader.result) });
    insert(editor, others);
  };
  reader.readAsDataURL(picture);
}

/** The cells of a table's row stand side by side, as in any other program. */
export function plainText({ content }: Fragment, separator: string): string {
  const texts = content.map(node => {
    if (node.isLeaf) return node.type.name === 'hardBreak' ? '\n' : node.text;
    const isRow = node.type.name === 'tableRow';
    return plainText(node.content, node.isTextblock ? '' : isRow ? '\t' : '\n');
  });
  return texts.filter(text => text !== undefined).join(separator);
}
