/**
 * A made-up city that covers the whole earth: no real streets can be had offline. It is laid out in
 * Web Mercator pixels of zoom 16, by a hash, so every tile and every address agree.
 */
import { clamp } from '../../src/core/clamp';
import type { Coordinates } from '../../src/platform/privacy/location.types';

/** A part of the map, in the pixels of its own zoom. */
export interface View {
  left: number;
  top: number;
  width: number;
  height: number;
  zoom: number;
}

const CITY_ZOOM = 16;
const BLOCK = 160;
/**
 * They also serve as seeds for the hash, so that avenues and streets with the same index differ in
 * place and name.
 */
const [NORTH_SOUTH, EAST_WEST] = [1, 2];
const SYLLABLES = '青云春华文安长乐新光永宁东山望江和平金桥梧桐松林朝晖';

/**
 * Latitude 0, longitude 0 at zoom 0 gives 128, 128, the middle of the single tile; y grows
 * southwards. The clamp is needed because the projection runs to infinity at the poles.
 */
export function pixelOf({ latitude, longitude }: Coordinates, zoom: number) {
  const world = 256 * 2 ** zoom;
  const north = Math.atanh(Math.sin((clamp(latitude, -85, 85) * Math.PI) / 180));
  return { x: (longitude / 360 + 0.5) * world, y: (0.5 - north / (2 * Math.PI)) * world };
}

/** By the nearest street. */
export function addressOf(place: Coordinates): string {
  // The nearer of the two roads gives the name, the position along it the house number: at 4000
  // that is 500 steps of 8 pixels, 500 % 300 = 200, so number 201. Numbers run from 1 to 300 and
  // then repeat.
  const { x, y } = pixelOf(place, CITY_ZOOM);
  const [avenue, street] = [nearestStreet(x, NORTH_SOUTH), nearestStreet(y, EAST_WEST)];
  const [name, along] = avenue.distance < street.distance ? [avenue.name, y] : [street.name, x];
  return `演示市${name}${1 + (Math.floor(Math.abs(along) / 8) % 300)}号`;
}

/** The elements of an SVG of the view's size. */
export function drawCity({ left, top, width, height, zoom }: View): string {
  // The city is laid out once, at zoom 16, and only scaled: 2 at zoom 17, 0.5 at zoom 15.
  const scale = 2 ** (zoom - CITY_ZOOM);
  const streetsOver = (start: number, length: number, axis: number) => {
    // From two before, since a name reaches beyond its block.
    const first = Math.floor(start / scale / BLOCK) - 2;
    // For 256 pixels from 1600 at zoom 16, first is 8 and the count 2 + 5, so indexes 8 to 14 are
    // drawn around blocks 10 and 11.
    return Array.from({ length: Math.ceil(length / scale / BLOCK) + 5 }, (_, step) => {
      const index = first + step;
      const [at, next] = [streetAt(index, axis), streetAt(index + 1, axis)];
      const isMain = index % 4 === 0;
      return { index, isMain, at: at * scale - start, gap: (next - at) * scale };
    });
  };
  const avenues = streetsOver(left, width, NORTH_SOUTH);
  const streets = streetsOver(top, height, EAST_WEST);
  const crossings = avenues.flatMap(avenue => streets.map(street => ({ avenue, street })));

  const blocks = crossings.map(({ avenue, street }) => {
    const margin = 10 * scale;
    const [x, y] = [avenue.at + margin, street.at + margin];
    const [across, down] = [avenue.gap - 2 * margin, street.gap - 2 * margin];
    // Depends on the indexes alone, so a block cut by the edge of a tile looks the same in both.
    // Below 0.1 it is green, below 0.15 blue, else built up.
    const use = hash(avenue.index, street.index);
    if (use < 0.15) return rect(x, y, across, down, use < 0.1 ? '#cde8c4' : '#b5d8f5');
    // Three columns in two rows, from zoom 15 on. A house starts 0.12 into its row and is at most
    // 0.8 deep, so it stays within its lot.
    const houses = Array.from({ length: zoom < 15 ? 0 : 6 }, (_, house) => {
      const size = 0.5 + 0.3 * hash(avenue.index + house, street.index * 7);
      const [lot, depth] = [across / 3, down / 2];
      const [column, row] = [(house % 3) + 0.1, Math.floor(house / 3) + 0.12];
      return rect(x + column * lot, y + row * depth, lot * 0.8, depth * size, '#dfddd6');
    });
    return rect(x, y, across, down, '#ecebe6') + houses.join('');
  });

  // Main roads come second, since SVG paints later elements on top: they run through unbroken
  // where they cross smaller ones.
  const roads = [false, true].flatMap(areMain => {
    const [breadth, color] = areMain ? [14 * scale, '#ffe2a0'] : [9 * scale, '#fff'];
    const isOfKind = ({ isMain }: { isMain: boolean }) => isMain === areMain;
    return [
      ...avenues
        .filter(isOfKind)
        .map(({ at }) => rect(at - breadth / 2, 0, breadth, height, color)),
      ...streets.filter(isOfKind).map(({ at }) => rect(0, at - breadth / 2, width, breadth, color)),
    ];
  });

  const names = (zoom < 15 ? [] : crossings).map(({ avenue, street }) => {
    // From zoom 16 on, crossings take turns between the street's name and the avenue's. At zoom 15
    // only half of them get a name, as remainders 2 and 3 stay empty. Negative indexes give
    // negative remainders, hence the Math.abs below.
    const turn = (avenue.index + street.index) % (zoom < 16 ? 4 : 2);
    if (turn === 0) {
      return label(nameOf(street.index, EAST_WEST), avenue.at + avenue.gap / 2, street.at);
    }
    // Downwards, one character below the other.
    return [...(Math.abs(turn) === 1 ? nameOf(avenue.index, NORTH_SOUTH) : '')]
      .map((character, row) =>
        label(character, avenue.at, street.at + street.gap / 2 + (row - 1) * 12),
      )
      .join('');
  });

  return [rect(0, 0, width, height, '#f5f4f0'), ...blocks, ...roads, ...names].join('');
}

/**
 * Shifts each street by less than half a block, so they keep their order and lie 80 to 240 pixels
 * apart. Index 10 with a hash of 0.5 is at 10.25 × 160 = 1640.
 */
const streetAt = (index: number, axis: number) => (index + hash(index, axis) / 2) * BLOCK;

function nearestStreet(position: number, axis: number) {
  // Street i lies between i and i + 0.5 blocks, so after taking off the middle of that range only
  // two can be the nearest. Position 1650 gives 10.31 - 0.25, so 10 and 11 are compared.
  const before = Math.floor(position / BLOCK - 0.25);
  const distanceTo = (index: number) => Math.abs(streetAt(index, axis) - position);
  const index = distanceTo(before) < distanceTo(before + 1) ? before : before + 1;
  return { name: nameOf(index, axis), distance: distanceTo(index) };
}

function nameOf(index: number, axis: number): string {
  // Different seeds for the two characters let them vary independently. As the hash stays below 1,
  // the position never passes the last syllable; charAt drops the fraction.
  const syllable = (seed: number) => SYLLABLES.charAt(hash(index, seed) * SYLLABLES.length);
  return syllable(axis + 10) + syllable(axis + 20) + (axis === NORTH_SOUTH ? '路' : '街');
}

/** From 0 to below 1. */
function hash(one: number, other: number): number {
  // Math.imul wraps to 32 bits, where plain multiplication would lose the low digits of large
  // products. The final >>> 0 makes the result unsigned, or half of them would be negative.
  const mixed = Math.imul(one, 374_761_393) + Math.imul(other, 668_265_263);
  const stirred = Math.imul(mixed ^ (mixed >>> 13), 1_274_126_177);
  return ((stirred ^ (stirred >>> 16)) >>> 0) / 2 ** 32;
}

const rect = (x: number, y: number, width: number, height: number, fill: string) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}"/>`;

/**
 * An SVG text stands on its y as a baseline; the 4 pixels bring its middle near the given point.
 */
const label = (text: string, x: number, y: number) =>
  `<text x="${x}" y="${y + 4}" font-family="sans-serif" font-size="11" text-anchor="middle" fill="#6a6f76">${text}</text>`;
