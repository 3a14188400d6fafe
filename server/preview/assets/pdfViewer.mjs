/** Draws the pages of a PDF that are near the screen. A phone's web view has no viewer of its own. */
import { GlobalWorkerOptions, getDocument } from '/preview/pdfjs/legacy/build/pdf.min.mjs';

GlobalWorkerOptions.workerSrc = '/preview/pdfjs/legacy/build/pdf.worker.min.mjs';
const list = document.getElementById('pages');

try {
  const pdf = await getDocument({
    url: list.dataset.file,
    cMapUrl: '/preview/pdfjs/cmaps/',
    standardFontDataUrl: '/preview/pdfjs/standard_fonts/',
    wasmUrl: '/preview/pdfjs/wasm/',
    isEvalSupported: false,
  }).promise;
  for (let number = 1; number <= pdf.numPages; number++) add(await pdf.getPage(number));
} catch {
  document.getElementById('failure').hidden = false;
}

function add(page) {
  const { width, height } = page.getViewport({ scale: 1 });
  const sheet = document.createElement('div');
  sheet.role = 'img';
  sheet.ariaLabel = `第 ${page.pageNumber} 页`;
  sheet.style.aspectRatio = `${width} / ${height}`;
  list.append(sheet);

  // Hundreds of drawn pages would not fit into a phone's memory.
  const onNearness = entries => {
    sheet.replaceChildren();
    if (!entries.at(-1).isIntersecting) return;
    const sharpness = Math.max(3, devicePixelRatio);
    const viewport = page.getViewport({ scale: (sheet.clientWidth * sharpness) / width });
    const canvas = sheet.appendChild(document.createElement('canvas'));
    Object.assign(canvas, { width: viewport.width, height: viewport.height });
    page.render({ canvas, viewport });
  };
  new IntersectionObserver(onNearness, { root: document, rootMargin: '100%' }).observe(sheet);
}
