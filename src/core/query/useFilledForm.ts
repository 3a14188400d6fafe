import { useState } from 'react';
import { RefusedError } from '../errors';

interface Touched<Source, Form> {
  source: Source;
  changes: Partial<Form>;
  /** When the last save was refused: the copy that the person had begun with, and the changes. */
  first: Source;
  refused: Partial<Form>;
}

/**
 * A form over a record that may be fetched again at any moment. It follows the record until the
 * person changes something, and from then on keeps the copy that filled it as `source`: saved with
 * a newer copy's version, it would undo what made that copy.
 */
export function useFilledForm<Source, Form extends object>(
  latest: Source,
  fill: (source: Source) => Form,
) {
  const [touched, setTouched] = useState<Touched<Source, Form>>();
  const shown = touched ?? { source: latest, first: latest, changes: {}, refused: {} };
  const { source, changes } = shown;
  const form = { ...fill(source), ...changes };

  const change = (fields: Partial<Form>) =>
    setTouched((current = shown) => ({ ...current, changes: { ...current.changes, ...fields } }));

  /**
   * The usual reason for a refusal is that somebody else was quicker. What the person has left alone
   * is then as those have made it, and the next attempt saves both. Where all that the person wants
   * stands there already, an earlier attempt has come through without its reply, and nothing is left
   * to save.
   */
  async function save(
    send: () => Promise<unknown>,
    refetch: () => Promise<{ data?: Source }>,
  ): Promise<unknown> {
    try {
      return await send();
    } catch (error) {
      const newest = error instanceof RefusedError ? (await refetch()).data : undefined;
      if (newest) {
        const stored = fill(newest);
        const isStored = JSON.stringify({ ...stored, ...changes }) === JSON.stringify(stored);
        if (isStored && newest !== source) return undefined;
        setTouched(current => current && { ...current, source: newest, refused: current.changes });
      }
      throw error;
    }
  }

  /** What others had put where the person had changed something, too: the next save replaces it. */
  function overwritten(wordsOf: (form: Form) => Record<string, string>): string[] {
    const theirs = fill(source);
    const others = [fill(shown.first), { ...theirs, ...shown.refused }, form].map(wordsOf);
    return Object.entries(wordsOf(theirs))
      .filter(([name, words]) => others.every(other => other[name] !== words))
      .map(([name, words]) => `${name}：${words || '无'}`);
  }

  return { source, form, change, save, overwritten };
}
