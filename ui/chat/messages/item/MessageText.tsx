import { isDrawnLarge } from '../../../core/emoji/emoji-images';
import { CollapsibleMessageText } from '../text/CollapsibleMessageText';
import { MarkdownMessage } from '../text/MarkdownMessage';
import { MentionText, type MessageContext } from '../text/MentionText';

/** What somebody wrote, wherever a message shows it. */
export const MessageText = ({ text, ...people }: MessageContext & { text: string }) => (
  <CollapsibleMessageText
    text={text}
    render={(visible) =>
      isDrawnLarge(text) ? (
        <MentionText
          text={visible}
          className="block py-0.5 text-xl whitespace-pre-wrap xl:text-[24px] [&_img]:mr-1"
        />
      ) : (
        <MarkdownMessage text={visible} {...people} />
      )
    }
  />
);
