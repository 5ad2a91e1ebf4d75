/*
 * Renders the shared placeholder under the name of the whiteboard.
 */
import { PlaceholderScreen } from './PlaceholderScreen';

export function WhiteboardPage() {
  return <PlaceholderScreen name="The whiteboard" />;
}
