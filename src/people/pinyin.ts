/** How names are read: for their order, and to find them without an input method. */
import data from './pinyin.json';

/** One reading for each character from here on, in the order of their code points. */
const FIRST_CHARACTER = 0x4e00;
const readings = data.readings.split(' ');
/** Some characters are read differently as a family name, which comes first. */
const surnames = new Map(Object.entries(data.surnames));

/**
 * In small letters without tones, as typed on a keyboard: "lvbu" for 吕布. Behind it stands what else may
 * be typed: 乐乐 is of no family 乐, who looks for 单 may type "dan", and for 王 芳 "wangfang".
 */
export function toPinyin(name: string): string {
  const usual = readEach(name);
  const surname = [name.slice(0, 2), name.slice(0, 1)].find(start => surnames.has(start));
  const read = surname ? surnames.get(surname) + readEach(name.slice(surname.length)) : usual;
  return [...new Set([read, joinSyllables(read), joinSyllables(usual)])].join(' ');
}

const readEach = (text: string) => Array.from(text, readCharacter).join('').toLowerCase();

/** What is not Chinese stays as it is. */
const readCharacter = (character: string) =>
  readings[character.charCodeAt(0) - FIRST_CHARACTER] || character;

/**
 * As `toPinyin` also has them. Keyboards part the syllables that are still to become characters: an
 * iPhone's as "wang fang", others as "wang'fang".
 */
export const joinSyllables = (typed: string) => typed.toLowerCase().replace(/[\s'’]/g, '');
