/** Draws digits so that a person reads them more easily than a program. */
import { crc32, deflateSync } from 'node:zlib';

const WIDTH = 200;
const HEIGHT = 96;
const PEN = 3.5;

type Point = readonly [x: number, y: number];
type Stroke = readonly Point[];

/** A PNG in Base64. */
export function captchaPicture(digits: string): string {
  const strokes = [...digits].flatMap((digit, at) =>
    place(STROKES[Number(digit)] ?? [], (at + 0.5) / digits.length),
  );
  const scratches = Array.from({ length: 4 }, () => [
    [Math.random() * WIDTH, Math.random() * HEIGHT] as const,
    [Math.random() * WIDTH, Math.random() * HEIGHT] as const,
  ]);
  const pixels = Buffer.alloc(WIDTH * HEIGHT, 255);
  for (const stroke of strokes) draw(pixels, stroke, { pen: PEN, shade: 40 });
  for (const scratch of scratches) draw(pixels, scratch, { pen: 1, shade: 120 });
  return png(pixels).toString('base64');
}

/** Turns, shifts and sizes a digit a little, each time otherwise. */
function place(strokes: readonly Stroke[], centre: number): Stroke[] {
  const angle = (Math.random() - 0.5) * 0.6;
  const size = 50 + Math.random() * 14;
  const middle: Point = [WIDTH * centre, HEIGHT / 2 + (Math.random() - 0.5) * 16];
  return strokes.map(stroke =>
    stroke.map(([x, y]) => {
      const [right, down] = [(x - 0.3) * size, (y - 0.5) * size];
      return [
        middle[0] + right * Math.cos(angle) - down * Math.sin(angle),
        middle[1] + right * Math.sin(angle) + down * Math.cos(angle),
      ];
    }),
  );
}

function draw(pixels: Buffer, stroke: Stroke, { pen, shade }: { pen: number; shade: number }) {
  for (const [at, to] of stroke.slice(1).entries()) {
    const from = stroke[at] ?? to;
    const [left, right] = [Math.min(from[0], to[0]) - pen, Math.max(from[0], to[0]) + pen];
    const [top, bottom] = [Math.min(from[1], to[1]) - pen, Math.max(from[1], to[1]) + pen];
    for (let y = Math.max(0, Math.floor(top)); y < Math.min(HEIGHT, bottom); y += 1) {
      for (let x = Math.max(0, Math.floor(left)); x < Math.min(WIDTH, right); x += 1) {
        const ink = Math.min(1, Math.max(0, pen - distance([x, y], from, to)));
        const pixel = y * WIDTH + x;
        pixels[pixel] = Math.min(pixels[pixel] ?? 255, 255 - ink * (255 - shade));
      }
    }
  }
}

/** From a point to a line between two others. */
function distance([x, y]: Point, [fromX, fromY]: Point, [toX, toY]: Point): number {
  const [alongX, alongY] = [toX - fromX, toY - fromY];
  const length = alongX ** 2 + alongY ** 2;
  const part = length === 0 ? 0 : ((x - fromX) * alongX + (y - fromY) * alongY) / length;
  const nearest = Math.min(1, Math.max(0, part));
  return Math.hypot(x - fromX - nearest * alongX, y - fromY - nearest * alongY);
}

function png(greys: Buffer): Buffer {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(WIDTH, 0);
  header.writeUInt32BE(HEIGHT, 4);
  header[8] = 8; // bits for each pixel, which is one grey: type 0
  const lines = Array.from({ length: HEIGHT }, (_, y) =>
    Buffer.concat([Buffer.of(0), greys.subarray(y * WIDTH, (y + 1) * WIDTH)]),
  );
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.concat(lines))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(type: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  check.writeUInt32BE(crc32(content));
  return Buffer.concat([length, content, check]);
}

/** Part of an ellipse, the angles in quarter turns: 0 is right, 1 is down. */
function arc(centre: Point, radius: Point, from: number, to: number): Stroke {
  const steps = 24;
  return Array.from({ length: steps + 1 }, (_, step) => {
    const angle = ((from + ((to - from) * step) / steps) * Math.PI) / 2;
    return [centre[0] + radius[0] * Math.cos(angle), centre[1] + radius[1] * Math.sin(angle)];
  });
}

/** The digits 0 to 9, each 0.6 wide and 1 high. */
const STROKES: readonly (readonly Stroke[])[] = [
  [arc([0.3, 0.5], [0.3, 0.5], 0, 4)],
  [
    [
      [0.1, 0.22],
      [0.35, 0],
      [0.35, 1],
    ],
  ],
  [[...arc([0.3, 0.28], [0.28, 0.28], -2, 0.5), [0, 1], [0.6, 1]]],
  [arc([0.28, 0.25], [0.27, 0.25], -1.8, 1), arc([0.28, 0.75], [0.3, 0.25], -1, 1.8)],
  [
    [
      [0.45, 1],
      [0.45, 0],
      [0, 0.7],
      [0.6, 0.7],
    ],
  ],
  [[[0.55, 0], [0.1, 0], [0.05, 0.45], ...arc([0.27, 0.68], [0.31, 0.32], -1.3, 1.7)]],
  [[[0.45, 0], ...arc([0.3, 0.7], [0.3, 0.3], -2, 2)]],
  [
    [
      [0, 0],
      [0.6, 0],
      [0.2, 1],
    ],
  ],
  [arc([0.3, 0.24], [0.24, 0.24], 0, 4), arc([0.3, 0.74], [0.3, 0.26], 0, 4)],
  [[[0.15, 1], ...arc([0.3, 0.3], [0.3, 0.3], 0, 4)]],
];
