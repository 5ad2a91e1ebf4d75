import { isStill } from '../theme/motion.ts';

/** A picture of the house that stands for a standard emoji, which is what travels in texts and reactions. */
export interface CustomEmoji {
  name: string;
  /** In the folder `custom-emojis` beside the page. */
  file: string;
  alias: string;
  /** Words by which the picker finds it. */
  keywords: string;
}

const ROWS: [name: string, file: string, alias: string, keywords: string][] = [
  ['siren', 'siren.gif', '🚨', 'siren alert alarm emergency red light flashing'],
  ['peek', 'peek.gif', '👀', 'peek peeking eyes wall shy hiding'],
  ['among_us', 'among_us.gif', '👽', 'saucer ufo spaceship alien lights visitor'],
  ['welcome', 'welcome.gif', '🤗', 'welcome hi hello wave greet door open'],
  ['mario_run', 'mario_run.gif', '🏃', 'run running jog jogging sport hurry'],
  ['gojo', 'gojo.gif', '🥷', 'ninja hood mask smoke secret'],
  ['ty', 'ty.gif', '💖', 'ty thanks thank you heart appreciate'],
  ['doge', 'doge.gif', '🐕', 'dog wag wagging tail good boy'],
  ['bored', 'bored.gif', '🥱', 'bored waiting tap clock slow'],
  ['clap', 'clap.gif', '👏', 'clap clapping applause bravo nice'],
  ['angry', 'angry.gif', '😡', 'angry mad rage red furious annoyed steam'],
  ['banana_kick', 'banana_kick.gif', '🍌', 'banana apple tip over silly funny'],
  ['cry', 'cry.gif', '😭', 'cry sad tears sob upset'],
  ['thor', 'thor.gif', '🔨', 'hammer nail build fix hit'],
  ['squirrel', 'squirrel.png', '🐿️', 'squirrel acorn cute animal'],
  ['confused', 'confused.gif', '🤯', 'confused question marks mind blown what huh'],
  ['working', 'working.gif', '💻', 'working busy laptop mug computer typing focus'],
  ['verified', 'verified.gif', '✅', 'verified check approved green tick badge confirmed done'],
  ['space', 'space.gif', '🌌', 'space planet ring stars night'],
  ['powerup', 'powerup.gif', '🍄', 'powerup mushroom up arrow stronger'],
  ['headbang', 'headbang.gif', '🧱', 'headbang frustrated wall brick annoyed banging'],
  ['parrot', 'parrot.gif', '🦜', 'parrot nodding perch green bird animal'],
  ['partyparrot', 'partyparrot.gif', '🎉', 'party popper confetti celebration congratulations'],
  ['goodtogo', 'done.jpg', '🆗', 'goodtogo done finished complete stamp red approved ok'],
  ['claude', 'claude.png', '🌟', 'star gold shine great'],
  ['ghost', 'ghost.gif', '👻', 'ghost spooky bedsheet bow tie boo halloween scary'],
  ['luffy_duck', 'luffy_duck.gif', '🦆', 'duck duckie rubber bath waves cute'],
  ['luffy_what', 'luffy_what.png', '❓', 'what question confused huh'],
  ['luffy_yell', 'luffy_yell.png', '📢', 'yell megaphone loud announce shout'],
  ['sus_kill', 'sus_kill.gif', '🔪', 'knife carrot slice cut cook'],
  ['sonic_idle', 'sonic_idle.gif', '🦔', 'hedgehog sniffing waiting animal'],
  ['sonic_run', 'sonic_run.gif', '💨', 'dust cloud fast speed dash gone'],
  ['squidward', 'squidward.png', '🫥', 'fading dotted invisible face nobody'],
  ['dealwithit', 'dealwithit.gif', '🕶️', 'deal with it sunglasses cool'],
  ['smart', 'smart.gif', '🧠', 'smart genius intelligent brain idea bulb'],
  ['loading', 'loading.gif', '⏳', 'loading hourglass waiting wait progress'],
  ['sad_slam', 'sad_slam.gif', '😿', 'sad cat desk tired head tears upset'],
  ['sheep_jump', 'sheep_jump.gif', '🐑', 'sheep jumping fence sleep counting bedtime'],
  ['fake_happy', 'fake_happy.gif', '🙃', 'fake happy smile stick no fine pretending'],
  ['mario_luigi', 'mario_luigi.gif', '🎮', 'gamepad game play controller buttons'],
];

export const customEmojiTable: readonly CustomEmoji[] = ROWS.map(([name, file, alias, keywords]) => ({
  name: `rivive_${name}`,
  file: `rivive_${file}`,
  alias,
  keywords,
}));

/** Without the characters that only shape or join an emoji. */
const bare = (emoji: string): string => emoji.replace(/[\uFE0F\u200D]/g, '');

/** Names are known with and without the prefix that all of them have. */
const customEmojiByName = new Map(
  customEmojiTable.flatMap((emoji) => [
    [emoji.name, emoji],
    [emoji.name.replace('rivive_', ''), emoji],
  ]),
);
const customEmojiByAlias = new Map(customEmojiTable.map((emoji) => [bare(emoji.alias), emoji]));

/** The picture of one that moves, for those who want nothing to move. */
export const stillOf = (file: string): string => file.replace(/gif$/, 'png');

const urlOf = (emoji?: CustomEmoji): string | undefined =>
  emoji && `/custom-emojis/${isStill() ? stillOf(emoji.file) : emoji.file}`;

export const findCustomEmoji = (name: string): CustomEmoji | undefined =>
  customEmojiByName.get(name.toLowerCase());

export const getCustomEmojiUrl = (name: string): string | undefined => urlOf(findCustomEmoji(name));

/** The picture that is drawn in place of a standard emoji. */
export const customEmojiUrlForAlias = (emoji: string): string | undefined =>
  urlOf(customEmojiByAlias.get(bare(emoji)));

/** Writes every shortcode of a custom emoji as `:name:`, for places that can only show text. Those show standard emoji, too. */
export const encodeCustomEmojiShortcodes = (text: string): string =>
  text.replace(/:(?:rivive:)?([\w-]+):/gi, (whole, name: string) => {
    const emoji = findCustomEmoji(name);
    return emoji ? `:${emoji.name}:` : whole;
  });

/** Turns the shortcodes that stand alone into the emoji that travel for them. */
export const shortcodesToAliases = (text: string): string =>
  text.replace(
    /(?<!\S):(?:rivive:)?([\w-]+):(?!\S)/gi,
    (whole, name: string) => findCustomEmoji(name)?.alias ?? whole,
  );
