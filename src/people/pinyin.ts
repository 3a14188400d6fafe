/** How names are read: for their order, and to find them without an input method. */
import data from './pinyin.json';

/** One reading for each character from here on, in the order of their code points. */
const FIRST_CHARACTER = 0x4e00;
const readings = data.readings.split(' ');
/** Some characters are read differently as a family name, which comes first. */
const surnames = new Map(Object.entries(data.surnames));

/** In small letters without tones, as typed on a keyboard: "lvbu" for 吕布. */
export function toPinyin(name: string): string {
  const surname = [name.slice(0, 2), name.slice(0, 1)].find(start => surnames.has(start)) ?? '';
  const rest = Array.from(name.slice(surname.length), readCharacter).join('');
  return ((surnames.get(surname) ?? '') + rest).toLowerCase();
}

/** What is not Chinese stays as it is. */
const readCharacter = (character: string) =>
  readings[character.charCodeAt(0) - FIRST_CHARACTER] || character;
