/*
 * Checks readLargeForm from both sides: a form encoded by the platform must come back with its
 * names, types and bytes, and malformed bodies must be rejected.
 */
import { readLargeForm } from './largeForm';

const TYPE = 'multipart/form-data; boundary=----Form7';
/**
 * Must equal the piece length in largeForm.ts, or the boundary no longer falls across two pieces.
 */
const PIECE = 4 * 1024 * 1024;

/**
 * The request encodes the form and picks the boundary, which is found only in its Content-Type, so
 * both are returned.
 */
async function sent(form: FormData): Promise<[Blob, string]> {
  const request = new Request('http://a.cn', { method: 'POST', body: form });
  return [await request.blob(), request.headers.get('Content-Type') ?? ''];
}

test('a large form comes apart as a small one does', async () => {
  // The boundary behind the first file lies across two pieces.
  const first = new File([Buffer.alloc(PIECE - 250, '\r\n--')], '照片 "1".png', {
    type: 'image/png',
  });
  const form = new FormData();
  form.append('spaceId', '团队');
  form.append('files', first);
  form.append('files', new File(['二'], 'b.txt', { type: 'text/plain' }));

  const read = await readLargeForm(...(await sent(form)));
  expect(read.spaceId).toBe('团队');
  const files = [read.files].flat() as File[];
  // The 3 is the UTF-8 length of the single character 二.
  expect(files.map(({ name, type, size }) => [name, type, size])).toEqual([
    ['照片 "1".png', 'image/png', PIECE - 250],
    ['b.txt', 'text/plain', 3],
  ]);
  expect(
    Buffer.from(await (files[0] as File).arrayBuffer()).equals(Buffer.alloc(PIECE - 250, '\r\n--')),
  ).toBe(true);
});

// The last body has 201 boundaries, above the limit of 100 parts.
test.each([
  ['of another kind', 'a=b', 'text/plain'],
  ['that breaks off', '------Form7\r\nContent-Disposition: form-data; name="a"\r\n\r\nb', TYPE],
  ['without headers', '------Form7\r\nb\r\n------Form7--\r\n', TYPE],
  ['of nothing but boundaries', `------Form7${'\r\n------Form7'.repeat(200)}`, TYPE],
])('a body %s is refused', async (_, body, type) => {
  await expect(readLargeForm(new Blob([body]), type)).rejects.toThrow();
});
