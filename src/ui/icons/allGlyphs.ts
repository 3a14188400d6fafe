import others from './glyphs.json';
import { glyphs } from './knownGlyphs';

Object.assign(glyphs, others);
