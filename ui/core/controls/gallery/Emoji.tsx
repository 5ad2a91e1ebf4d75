/*
 * Opens an emoji picker from a button and shows the last choice in the caption. The popover is
 * controlled, so a choice, the picker's own close and the popover's wish to open or close all end
 * in the same flag.
 */
import { Smile } from 'lucide-react';
import { useState } from 'react';
import { EmojiPicker } from '../../emoji/EmojiPicker';
import { IconButton } from '../Button';
import { Popover, PopoverContent, PopoverTrigger } from '../Popover';
import { Exhibit } from './Section';

export function Emoji() {
  const [chosen, setChosen] = useState('👋');
  const [isOpen, setOpen] = useState(false);
  // With a name the caption gets both, as in '👋 wave'; without one, the emoji alone.
  const choose = (emoji: string, name?: string) => {
    setChosen(name ? `${emoji} ${name}` : emoji);
    setOpen(false);
  };
  return (
    <Exhibit caption={`Chosen: ${chosen}`}>
      <Popover open={isOpen} onOpenChange={setOpen}>
        <PopoverTrigger>
          <IconButton label="Open emoji picker">
            <Smile className="size-4" />
          </IconButton>
        </PopoverTrigger>
        <PopoverContent
          side="top"
          align="start"
          sideOffset={12}
          className="overflow-visible bg-transparent p-0 shadow-none"
        >
          <EmojiPicker onEmojiClick={choose} onClose={() => setOpen(false)} arrowAlign="start" />
        </PopoverContent>
      </Popover>
    </Exhibit>
  );
}
