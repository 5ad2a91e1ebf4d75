import { glide } from '../../../core/theme/motion';

const FLASH = 3500;

/** Shows where a message stands: brings it to the middle of its list and lights it up. */
export function scrollToMessageAndFlash(messageId: string | number, known?: Element | null): void {
  const row = known?.isConnected
    ? known
    : document.querySelector(`[data-message-id="${CSS.escape(String(messageId))}"]`);
  if (!row) return;
  row.scrollIntoView({ behavior: glide(), block: 'center' });
  const light = { backgroundColor: 'var(--color-hover)' };
  row.animate([light, { ...light, offset: 0.8 }, { backgroundColor: 'transparent' }], {
    duration: FLASH,
    easing: 'ease-out',
  });
}
