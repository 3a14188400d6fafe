/**
 * Material Design Icons by name; `npx tsx scripts/icons.ts NAME` adds one. Only the few that the
 * sign-in screens draw are part of the first load: the others come with the kit's index.
 */
import first from './firstGlyphs.json';
import type others from './glyphs.json';

export type IconName = keyof typeof first | keyof typeof others;

export const glyphs: Partial<Record<IconName, string>> = { ...first };
