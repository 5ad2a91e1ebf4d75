import { saveFile } from '../../core/storage/save-file';

/** Millimetres of an A4 page that lies on its side. */
const PAGE = { width: 297, height: 210, margin: 15 };

/** Puts a part of the page on one page of a PDF file, as large as it can be. */
export async function exportAsPdf(panel: HTMLElement, name: string): Promise<void> {
  const [{ domToCanvas }, { jsPDF }] = await Promise.all([import('modern-screenshot'), import('jspdf')]);
  const picture = await domToCanvas(panel, { scale: 2.5, backgroundColor: '#ffffff' });
  const scale = Math.min(
    (PAGE.width - 2 * PAGE.margin) / picture.width,
    (PAGE.height - 2 * PAGE.margin) / picture.height,
  );
  const file = new jsPDF({ orientation: 'landscape', unit: 'mm', format: 'a4' });
  const image = picture.toDataURL('image/jpeg', 0.98);
  file.addImage(image, 'JPEG', PAGE.margin, PAGE.margin, picture.width * scale, picture.height * scale);
  await saveFile(file.output('blob'), name, { name: 'PDF', extensions: ['pdf'] });
}
