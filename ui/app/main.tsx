import '../core/theme/index.css';
import { createRoot } from 'react-dom/client';
import { shareKeptPlaces } from '../core/session/kept-places';
import { ignoreStrayFiles } from '../core/uploads/stray-files';
import { followUnreadCounts } from '../core/window/title';
import { loadFirstScreen } from './AppRouter';
import { Root } from './Root';

followUnreadCounts();
shareKeptPlaces();
ignoreStrayFiles();
// Nobody who has written nothing here waits for its code.
void window.indexedDB?.databases?.().then(
  async ({ length }) => {
    if (length > 0) await (await import('../core/storage/written-on-disk')).takeWritten();
  },
  () => {},
);
// Not awaited here: the screens share code with this module, which they would wait for in turn.
void loadFirstScreen().finally(() =>
  createRoot(document.getElementById('root') as HTMLElement).render(<Root />),
);
