import { useEffect, useState } from 'react';
import { smallCopy } from '../../../../core/uploads';

async function copyFor(url: string): Promise<string> {
  const picture = await (await fetch(url)).blob();
  const copy = await smallCopy(picture, Math.max(innerWidth, innerHeight) * devicePixelRatio);
  return copy === picture ? url : URL.createObjectURL(copy);
}

/** The address of a copy that has the pixels of the window, for a picture in memory. Until it is there, that of a smaller one. */
export function useFitted(url: string, smaller = ''): string {
  const [fitted, setFitted] = useState({ url: '', copy: '' });
  const isInMemory = url.startsWith('blob:');
  useEffect(() => {
    if (!isInMemory) return;
    const fitting = copyFor(url).catch(() => url);
    let isShown = true;
    void fitting.then((copy) => isShown && setFitted({ url, copy }));
    return () => {
      isShown = false;
      void fitting.then((copy) => copy !== url && URL.revokeObjectURL(copy));
    };
  }, [url, isInMemory]);
  if (!isInMemory) return url;
  return fitted.url === url ? fitted.copy : smaller;
}
