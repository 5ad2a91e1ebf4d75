import './theme/index.css';
import { createRoot } from 'react-dom/client';
import { Root } from './app/Root';
import { followUnreadCounts } from './app/window-title';

followUnreadCounts();
createRoot(document.getElementById('root') as HTMLElement).render(<Root />);
