import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Context } from '../context';
import { objectsOf } from '../objects/objects';

/** Stores one of the pictures beside this file, and gives its address. */
export function seedPicture(context: Context, name: string): string {
  const file = `${name}.jpg`;
  return objectsOf(context).put(readFileSync(join(__dirname, file)), file);
}
