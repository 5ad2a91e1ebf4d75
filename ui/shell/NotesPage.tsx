/*
 * Passes a name to the shared placeholder and adds nothing else.
 */
import { PlaceholderScreen } from './PlaceholderScreen';

export function NotesPage() {
  return <PlaceholderScreen name="The notes page" />;
}
