/** What was for lunch: a channel of seventy messages with a picture in every other one. */
import type { Written } from './written';

/**
 * The name is used twice, as the words of the message and as the source of the file name, so two
 * soups need names that differ in their letters.
 */
const menu = [
  ['Leek and potato', '#C9CF9A'],
  ['Tomato with rice', '#C8553A'],
  ['Red lentils', '#D08A3C'],
  ['Beetroot', '#8C2F4F'],
  ['Pea and mint', '#86A957'],
  ['Mushroom', '#A48B70'],
  ['Carrot and ginger', '#E0913A'],
  ['Onion, with bread', '#B58A4A'],
  ['Cauliflower', '#E4DFC6'],
  ['Pumpkin', '#DB8A2E'],
  ['White beans', '#DAD0B4'],
  ['Fish, from the harbour', '#D9B98C'],
] as const;

/**
 * Lower case comes first, because the pattern turns each run of anything but a to z into one dash,
 * and capitals would go with it. "Onion, with bread" becomes onion-with-bread.svg.
 */
export const soups = menu.map(([name, colour]) => ({
  name,
  colour,
  file: `${name.toLowerCase().replace(/[^a-z]+/g, '-')}.svg`,
}));

/** A bowl from above, on the kitchen table. */
export const bowl = (colour: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="960" height="640" viewBox="0 0 480 320"><title>Soup</title><path fill="#D8C3A5" d="M0 0h480v320H0z"/><path stroke="#CBB392" stroke-width="3" d="M0 80h480M0 160h480M0 240h480"/><circle cx="240" cy="160" r="128" fill="#F5F3EC"/><circle cx="240" cy="160" r="104" fill="${colour}"/><path fill="none" stroke="#fff" stroke-opacity=".4" stroke-width="9" stroke-linecap="round" d="M168 128c18-30 46-46 80-44"/><path fill="#4E7D4A" d="M252 176c12-16 30-16 40-4-12 12-28 14-40 4zM224 186c-10-14-26-14-36-4 10 12 26 14 36 4z"/><path fill="#9AA2A5" d="M412 66c16 0 22 16 22 34s-8 30-16 32v130h-12V132c-8-2-16-14-16-32s6-34 22-34z"/></svg>`;

/**
 * None of these is among the guests further down, so nobody thanks themselves for a soup.
 */
const cooks = [108, 105, 110, 109, 104];
const thanks = [
  'The pot is empty. Thank you!',
  'I was on the river. Is there any left?',
  'Two bowls. I regret nothing.',
  'Who took the last of the bread?',
  'Can you write down how you make it?',
  'Cold by one, still good.',
  'I do the dishes today.',
];
const PORTIONS = 35;

/** On every other day somebody cooks, and somebody answers. */
export const lunches: Written[] = Array.from({ length: PORTIONS }, (_, index) => {
  // The remainder stays within the list, so the fallback is there for the type checker.
  const soup = soups[index % soups.length] ?? soups[0];
  // Counts down in twos, from 68 days ago at index 0 to 0 at index 34, which puts the oldest lunch
  // first.
  const days = 2 * (PORTIONS - 1 - index);
  const cook = cooks[index % cooks.length] ?? 108;
  // Six guests against five cooks, so the same pair returns after thirty lunches.
  const guest = [103, 102, 111, 107, 112, 106][index % 6] ?? 103;
  // Today needs times without a day in front, and words that do not name the soup. The picture
  // still does: index 34 shows white-beans.svg.
  const isToday = days === 0;
  return [
    {
      by: cook,
      at: isToday ? '08:54' : `-${days} 10:30`,
      text: isToday
        ? 'Soup at half past twelve. There is enough for nine.'
        : `${soup?.name} at half past twelve.`,
      files: soup && [soup.file],
      reactions: index % 3 ? [] : [['👍', [guest, 101]] as [string, number[]]],
    },
    { by: guest, at: isToday ? '09:02' : `-${days} 14:10`, text: thanks[index % thanks.length] ?? '' },
  ];
}).flat();
