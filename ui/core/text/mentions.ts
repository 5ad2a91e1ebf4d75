import { withoutMarksOfText } from './plain-signs';

/** What somebody wrote, as plain text. It mentions people by their ids; names stand for those that are known. "@12:30" is an hour. */
export const withMentionNames = (text: string, nameOf: (id: string) => string | undefined): string =>
  withoutMarksOfText(text).replace(/@(\d+)\b(?![:.]\d)/g, (mention, id) => {
    const name = nameOf(id);
    return name ? `@${name}` : mention;
  });
