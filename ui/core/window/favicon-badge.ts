import { resolveAssetUrl } from '../assets';

const FAVICON = 'dedive-vaza.png';
const SIZE = 64;
const BADGE_COLOUR = '#E11D48';

function pointIconsAt(address: string): void {
  const links = document.querySelectorAll<HTMLLinkElement>('link[rel="icon"], link[rel="shortcut icon"]');
  for (const link of links) link.href = address;
  if (links.length > 0) return;
  const link = document.createElement('link');
  Object.assign(link, { rel: 'icon', type: 'image/png', href: address });
  document.head.append(link);
}

function drawBadged(icon: HTMLImageElement): string | undefined {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = SIZE;
  const pen = canvas.getContext('2d');
  if (!pen) return undefined;
  pen.drawImage(icon, 0, 6, 58, 58);
  pen.fillStyle = BADGE_COLOUR;
  pen.beginPath();
  pen.arc(48, 16, 16, 0, 2 * Math.PI);
  pen.fill();
  return canvas.toDataURL('image/png');
}

let wanted: boolean | undefined;
let icon: HTMLImageElement | undefined;

function draw(): void {
  if (!wanted || !icon?.complete || icon.naturalWidth === 0) return;
  const badged = drawBadged(icon);
  if (badged) pointIconsAt(badged);
}

/** Loaded once for the page. Without it the title alone carries the count. */
function loadFaviconImage(): void {
  if (icon) return;
  icon = new Image();
  // Else the drawing could not be read back.
  icon.crossOrigin = 'anonymous';
  icon.onload = draw;
  icon.src = resolveAssetUrl(FAVICON);
}

/** Puts a dot on the page's icon, or takes it away. */
export function updateFaviconBadge(unread: boolean): void {
  // Drawing it would keep every change of the title waiting.
  if (unread === wanted) return;
  wanted = unread;
  if (!unread) {
    pointIconsAt(resolveAssetUrl(FAVICON));
    return;
  }
  loadFaviconImage();
  draw();
}
