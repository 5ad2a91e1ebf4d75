/** What a chat consists of. */

export interface Attachment {
  /** Key in the object store. */
  file_url: string;
  file_name: string;
  type: 'image' | 'video' | 'voice' | 'audio' | 'pdf' | 'file';
  /** Seconds of a voice note. */
  duration?: number;
  /** Bytes. */
  file_size?: number;
}

/** The answers to a message, which are messages themselves. */
export interface Thread {
  id: number;
  /** Id of the message. */
  parent: number;
  creator: number;
  at: Date;
}

/** One employee keeps a message at hand for everybody in its chat. */
export interface Pin {
  id: number;
  message: number;
  employee: number;
  at: Date;
}

export interface Reaction {
  employee: number;
  emoji: string;
  /** Name of one of the company's own emoji. */
  custom: string | null;
}

export interface Message {
  id: number;
  /** Employee id, as the receiver's. */
  sender: number;
  /** The channel that it was written to; otherwise it has a receiver. */
  group: number | null;
  receiver: number | null;
  /** The thread that it answers in. */
  thread: number | null;
  /** Anyone who is mentioned stands there as `@101`. */
  text: string;
  /** What it mainly is: `text`, the type of its only file, or `attachment` for several. */
  type: string;
  attachments: Attachment[];
  at: Date;
  /** Everyone it was sent to, with when they read it. */
  readers: Map<number, Date | null>;
  reactions: Reaction[];
  edited: boolean;
  deleted: Date | null;
  /** The message that it passes on, as it was then. */
  forwarded: {
    message: number | null;
    sender: number;
    group: number | null;
    text: string;
    caption: string;
  } | null;
}

export const newMessage = (
  given: Pick<Message, 'id' | 'sender' | 'text' | 'at' | 'readers'> & Partial<Message>,
): Message => ({
  group: null,
  receiver: null,
  thread: null,
  type: 'text',
  attachments: [],
  reactions: [],
  edited: false,
  deleted: null,
  forwarded: null,
  ...given,
});
