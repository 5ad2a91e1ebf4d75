/** What the pages say about themselves that people link to in the chats. */
export interface LinkedPage {
  title: string;
  description: string;
  site_name: string;
  /** Name of a drawn file. */
  picture?: string;
}

/**
 * The key is the full address, query included, and a lookup must match it character for character.
 * An address that is not listed gives undefined, although the type promises a page. A page may
 * lack a picture, as the third does, so whoever shows it must allow for that.
 */
export const linkedPages: Record<string, LinkedPage> = {
  'https://www.youtube.com/watch?v=Tr2rVrs1ChT': {
    title: 'Two rivers, one chart: what people read first',
    description: 'A talk about water levels, colour and the three seconds that a reader gives you.',
    site_name: 'YouTube',
    picture: 'two-rivers.svg',
  },
  'https://www.brackwater-harbour.org/tides': {
    title: 'Spring tides, March to May',
    description: 'High and low water at the lighthouse, with the hours in which the lower lock stays closed.',
    site_name: 'Brackwater Harbour',
    picture: 'harbour.svg',
  },
  'https://www.tarn-valley.org/levels': {
    title: 'Levels in the Tarn valley',
    description: 'Every hour, from eleven official gauges.',
    site_name: 'Tarn Valley Authority',
  },
};
