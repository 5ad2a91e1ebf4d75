/*
 * Draws the objects and scenes that do without the speech bubble, each entry turning a moment of
 * the loop into SVG markup. Copies of one shape, such as puffs, lamps or slices, come from mapping
 * over a short list whose values or indexes shift them in time or place. The pieces are joined
 * from back to front, so moving one in the string changes what covers it. No entry keeps anything
 * between calls, and some ignore the time and look the same at every moment.
 */
import {
  AMBER,
  BARK,
  BLUE,
  BRAND,
  between,
  type Drawing,
  dot,
  fade,
  fill,
  GOLD,
  GREEN,
  hand,
  INK,
  line,
  MIST,
  move,
  peak,
  RED,
  STEEL,
  scale,
  star,
  stretch,
  swing,
  turn,
} from './parts.ts';

/**
 * Drawn around the point 0 0, so it has to be scaled about that point first and moved into place
 * afterwards.
 */
const HEART =
  'M0 4.4C-2.9 2.4-4.6.7-4.6-1.4-4.6-3-3.4-4.2-2-4.2c.8 0 1.6.4 2 1.1.4-.7 1.2-1.1 2-1.1 1.4 0 2.6 1.2 2.6 2.8C4.6.7 2.9 2.4 0 4.4z';

export const things: Record<string, Drawing> = {
  siren(time) {
    // The lamp turns: its beam comes to the front, goes by and comes back behind the glass.
    const front = swing(time, 1, 0.25);
    // At time 0 the front is 1: full width and opacity 0.85. At 0.25 it is 0: half the width and
    // 0.25. At 0.5 the beam is wide again but stays faint, as only positive values brighten it.
    const beam = fade(
      0.25 + 0.6 * Math.max(0, front),
      stretch(0.5 + 0.5 * Math.abs(front), 1, 10, 11, fill('#FFD9D2', 'M8 14.5V9.7c0-3 4-3 4 0v4.8z')),
    );
    const rays = ['M10 .8v1.7', 'M3 4l1.2 1.2M17 4l-1.2 1.2', 'M.8 9.5h1.7M19.2 9.5h-1.7'].map((ray, n) =>
      fade(0.3 + 0.7 * Math.max(0, swing(time, 2, n / 3)), line(RED, 1.4, ray)),
    );
    // The sideways swing runs a quarter of a loop behind the front, so the beam is narrowest when
    // it is furthest out.
    return (
      fill(RED, 'M5 15V9.5a5 5 0 0 1 10 0V15z') +
      move(2.8 * swing(time), 0, beam) +
      fill(STEEL, 'M3.5 15h13v3.5h-13z') +
      rays.join('')
    );
  },

  among_us(time) {
    // Two neighbours of the four are lit, counting the last and the first as neighbours. At time 0
    // these are lamps 0 and 1, an eighth of a loop later 3 and 0. The inner two sit 0.9 lower,
    // along the curve of the hull.
    const lamps = [3.6, 7.9, 12.1, 16.4].map((x, n) =>
      dot((Math.floor(time * 8) + n) % 4 < 2 ? GOLD : '#B8843A', x, 11.2 + (n % 3 ? 0.9 : 0), 1),
    );
    const saucer =
      fill('#BFE3EC', 'M5.5 9.5a4.5 5 0 0 1 9 0z') +
      fill('#fff', 'M7.5 7.5c.4-1.2 1.2-1.9 2-2l.2.7c-.6.2-1.2.8-1.5 1.6z') +
      fill('#8E86C9', 'M10 8.5c5.2 0 9.5 1.3 9.5 3s-4.3 3-9.5 3-9.5-1.3-9.5-3 4.3-3 9.5-3z');
    const light = fade(0.25 + 0.15 * swing(time, 2), fill(GOLD, 'M7 14h6l3 6H4z'));
    // The tilt is a quarter of a loop ahead of the bobbing, so the saucer leans most while it
    // passes the middle height. The light below bobs with it but does not tilt.
    return move(0, 0.8 * swing(time), light, turn(4 * swing(time, 1, 0.25), 10, 11, saucer, lamps.join('')));
  },

  ty(time) {
    // Two beats, at 0.125 and 0.425, then rest from 0.55 on. Heart and letters share the factor
    // and stay together.
    const beat = 1 + 0.09 * (peak(time, 0, 0.25) + peak(time, 0.3, 0.55));
    const heart = move(10, 9.8, scale(1.95, 0, 0, fill('#E0557A', HEART)));
    return scale(
      beat * 0.93,
      10,
      10,
      heart,
      line('#fff', 1.3, 'M5.6 7.5h3.4M7.3 7.5v4.2M11 7.5l1.5 2 1.5-2M12.5 9.5v2.2'),
    );
  },

  clap(time) {
    // One and a half swings without their sign make three claps, at 0, 1/3 and 2/3. The sign would
    // differ at the two ends of the loop; the distance does not.
    const apart = Math.abs(swing(time, 1.5));
    const left = move(
      -2.2 - 1.6 * apart,
      1.5,
      turn(-20 + 14 - 14 * apart, 10, 16, scale(0.7, 10, 10, hand())),
    );
    // The negative factor mirrors the hand about x 10, and the angle is the opposite of the left
    // one's: 6 against -6 when the hands meet.
    const right = move(
      2.2 + 1.6 * apart,
      1.5,
      turn(6 + 14 * apart, 10, 16, stretch(-0.7, 0.7, 10, 10, hand())),
    );
    // The marks show only close to the clap: from a third of the full distance on, the opacity
    // would be 0 or less, and fade clamps it.
    return left + right + fade(1 - 3 * apart, line(AMBER, 1.3, 'M10 .7v2M14.8 1.5l-1 1.7M5.2 1.5l1 1.7'));
  },

  banana_kick(time) {
    // The foot is fully out from 0.32 to 0.5. The apple starts to tip at 0.28, just before, and
    // rolls back only after the leg is down at 0.7.
    const kick = between(time, 0.15, 0.32) - between(time, 0.5, 0.7);
    const tipped = between(time, 0.28, 0.5) - between(time, 0.82, 1);
    const apple =
      fill(
        RED,
        'M15.5 12.5c1-.8 3.5-.4 3.5 2.3 0 2.2-1.5 4.2-2.6 4.2-.5 0-.6-.2-.9-.2s-.4.2-.9.2c-1.1 0-2.6-2-2.6-4.2 0-2.7 2.5-3.1 3.5-2.3z',
      ) + line(BARK, 0.9, 'M15.5 12.5c0-.8.3-1.3.8-1.7');
    const legs =
      line(INK, 1.1, 'M5.5 14.5V19h1.2') + turn(-54 * kick, 7.5, 14, line(INK, 1.1, 'M7.5 14V19h1.2'));
    const banana =
      fill(GOLD, 'M8.5 1.5c2.5 4 2.5 9.5-.7 13.5-1.5 1-3.6.5-4.3-.7C6.5 11 7.3 6.5 6.8 2z') +
      fill(BARK, 'M6.6 2.4 6.8.8l1.5-.2.4 1.3z') +
      line(AMBER, 0.8, 'M8.3 4.5c.7 3.3.2 6.6-1.8 9.5');
    return (
      legs +
      turn(-8 * kick, 6, 15, banana) +
      move(-1.6 + 0.9 * tipped, 0.2 * tipped, turn(80 * tipped, 15.5, 15.6, apple))
    );
  },

  thor(time) {
    const blow = between(time, 0.3, 0.44) - between(time, 0.6, 0.9);
    // The nail sinks by 1.6 as the blow lands and comes up again between 0.9 and 1, when the
    // hammer is already raised.
    const driven = 1.6 * between(time, 0.42, 0.46) * (1 - between(time, 0.9, 1));
    const nail = line('#8E979E', 1.3, 'M5.5 14v4') + line('#8E979E', 1.6, 'M4 13.4h3');
    const head = fill(STEEL, 'M3.6 7.5h3.8v5H3.6z') + fill(STEEL, 'M3.8 8c-.2-2.6 1-4.2 3.4-5l.2 5z');
    const hammer = line(AMBER, 1.9, 'M7.4 9.7H18') + head;
    // The nail goes before the plank, which covers its sunken part. The hammer is lowered by the
    // same 1.6: its head ends at 12.5 and the nail's top edge is at 12.6, so they stay in touch.
    return (
      move(0, driven, nail) +
      fill('#C99767', 'M0 16.4h20V20H0z') +
      line(BARK, 0.7, 'M2 18.2h5M11 18.4h6') +
      move(0, driven * blow, turn(42 - 42 * blow, 18.5, 9.7, hammer)) +
      fade(peak(time, 0.42, 0.6), line(GOLD, 1.2, 'M2 12.5.7 11.6M2 15l-1.3.4M9.3 12.6l1.4-.8'))
    );
  },

  working(time) {
    const written = 1 + Math.floor(time * 8);
    const lines = [0, 1, 2, 3].map((n) => {
      // Row n starts at step 2n + 1 and takes two steps: row 1 is 3 long at step 3 and, capped, 5
      // at step 4. Rows not yet begun come out at 0 or less and are left out, as a negative length
      // would draw backwards.
      const length = Math.min(6 - (n % 3), (written - n * 2) * 3);
      return length > 0 ? line(n % 2 ? BLUE : GREEN, 0.9, `M4 ${5.5 + n * 1.9}h${length}`) : '';
    });
    // The two wisps are half a loop apart, and each is invisible at both ends of its rise, where
    // it jumps back to the cup.
    const steam = [0, 0.5].map((shift) => {
      const risen = (time + shift) % 1;
      return fade(
        Math.sin(Math.PI * risen),
        line('#B4BEC1', 0.9, `M${16.3 + shift * 1.8} ${9.5 - 3 * risen}q${swing(time, 1, shift)}-1 0-2`),
      );
    });
    return (
      fill(STEEL, 'M2.5 3h10.5a1 1 0 0 1 1 1v9.5H1.5V4a1 1 0 0 1 1-1z') +
      fill('#EAF1F2', 'M2.8 4.3h9.9v8H2.8z') +
      lines.join('') +
      fill('#8E979E', 'M.5 13.5H15l.7 2.5H-.2z') +
      steam.join('') +
      line('#E9E4DA', 1, 'M18.5 12c1.3 0 1.3 2.3-.2 2.3') +
      fill('#E9E4DA', 'M15 10.8h3.8V15c0 .8-.6 1.3-1.3 1.3h-1.2c-.7 0-1.3-.5-1.3-1.3z') +
      fill('#7A4B2D', 'M15.5 10.8h2.8v.9h-2.8z')
    );
  },

  verified(time) {
    // The tick never leaves: without it a small green disc says nothing.
    const tick =
      '<path fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round" d="m5.8 10.4 2.9 2.9 5.5-6.5"/>';
    // The radius grows from 8.5 to 9.2 at time 0.4, which still fits the picture's half width of
    // 10.
    const disc = dot(GREEN, 10, 10, 8.5 + 0.7 * peak(time, 0.3, 0.5));
    return disc + tick;
  },

  space(time) {
    const twinkle = (x: number, y: number, size: number, shift: number) =>
      star(GOLD, x, y, size * (0.75 + 0.25 * swing(time, 2, shift)));
    const ring = (path: string) => turn(-16, 10, 10.5, line(AMBER, 1.3, path));
    const bands = fill('#A9A2DA', 'M5.2 7.5c3 1 6.5 1 9.6 0l.6 1.9c-3.4 1.1-7.4 1.1-10.8 0z');
    // The ring is drawn in two halves with the same ends: the upper one before the planet, the
    // lower one after it, so that it passes around. The spot crosses twice in a loop and is half
    // as large at either edge as in the middle.
    return (
      ring('M1 10.5a9 2.6 0 0 1 18 0') +
      dot('#8E86C9', 10, 10, 5.5) +
      bands +
      dot('#7870B5', 7.5 + 5 * ((time * 2) % 1), 12.5, 1 - Math.abs(((time * 2) % 1) - 0.5)) +
      ring('M1 10.5a9 2.6 0 0 0 18 0') +
      twinkle(3.5, 3.5, 0.4, 0) +
      twinkle(16.8, 16.8, 0.36, 0.33) +
      twinkle(16.5, 3, 0.26, 0.66)
    );
  },

  powerup(time) {
    const risen = time;
    // The factor 1.6 goes past 1 and is clamped, so the arrow is fully opaque from about 0.22 to
    // 0.78 and fades only near the ends.
    const arrow = fade(
      Math.sin(Math.PI * risen) * 1.6,
      move(0, 4 - 7 * risen, line(GREEN, 1.7, 'M17 9.5V4.5M14.8 6.5 17 4.3l2.2 2.2')),
    );
    const grown = 1 + 0.07 * peak(time, 0.2, 0.8);
    return (
      stretch(
        1,
        grown,
        8,
        19,
        fill('#EFE0C8', 'M6 10.5h4.5c-.2 3 .3 5.5 1.2 8.5H4.8C5.8 16 6.2 13.5 6 10.5z'),
        fill('#93603C', 'M1 11.5C1 7 4 4 8.2 4s7.3 3 7.3 7.5c-4 1.3-10.5 1.3-14.5 0z'),
        fill('#B07B50', 'M4 8.5C5 6.8 6.5 6 8 5.8c-.5 1.5-2.2 2.7-4 2.7z'),
      ) +
      line(GREEN, 1.1, 'M2 19h11') +
      arrow
    );
  },

  partyparrot(time) {
    const flown = between(time, 0, 0.7);
    const pieces = [RED, BLUE, GREEN, '#8E86C9', GOLD, RED, BLUE, GREEN].map((colour, n) => {
      // In radians: the pieces fan out from almost straight up at -1.5 to almost level at -0.03.
      // The square of the flight, added to the height below, bends their paths downwards.
      const angle = -1.5 + n * 0.21;
      const far = flown * (8 + (n % 3) * 3.5);
      const piece = n % 2 ? fill(colour, 'M-1-.6h2v1.2h-2z') : dot(colour, 0, 0, 0.9);
      return move(
        7.5 + far * Math.cos(angle),
        12 + far * Math.sin(angle) + 5 * flown * flown,
        turn(400 * time, 0, 0, piece),
      );
    });
    const streamers =
      line(GREEN, 1.3, 'M10 7c0-2 1.5-2.5 1.5-4.5') + line(BLUE, 1.3, 'M13 10c2-.2 2.5-2 5-1.5');
    // Everything thrown is gone by about 0.91, so the spin of 400 degrees need not close with the
    // loop. The cone is painted last and hides the point from which the pieces start.
    return (
      fade(3 - 3.3 * time, pieces.join(''), streamers) +
      turn(
        -6 * peak(time, 0, 0.2),
        2,
        18,
        fill(AMBER, 'm2 18 4-11 7 7z'),
        fill('#F3C96B', 'm3.5 14 1.3-3.6 4.8 4.8-3.6 1.3z'),
      )
    );
  },

  goodtogo: () =>
    turn(
      -14,
      10,
      10,
      `<rect x="1.8" y="4.8" width="16.4" height="10.4" rx="2" fill="none" stroke="${RED}" stroke-width="1.6"/>`,
      line(RED, 1.7, 'M8.7 10a2.1 2.3 0 1 1-4.2 0 2.1 2.3 0 0 1 4.2 0zM11.5 7.7v4.6M15.3 7.7l-3.7 2.6 3.7 2'),
    ),

  // The star's upper tip lies at 10.8 - 2 * 4.5 = 1.8, where the pale facet begins: changing the
  // size or place of one means changing the other.
  claude: () => star('#F2B632', 10, 10.8, 2) + fade(0.55, fill('#FBE3A1', 'm10 1.8 2.6 5.8-2.6 3.2z')),

  luffy_yell: () =>
    fill(BRAND, 'M2 8.5h4L13.5 4v12L6 11.5H2z') +
    fill('#0F5E48', 'M3.8 12h3l1 5H5z') +
    line(AMBER, 1.4, 'M15.5 7.8c.9 1.3.9 3.1 0 4.4M17.5 5.8c1.9 2.5 1.9 5.9 0 8.4'),

  sus_kill(time) {
    const cut = Math.abs(swing(time, 1));
    const slices = [15, 17.2].map((x, n) =>
      move(
        n * 0.4,
        0,
        turn(
          16 + n * 10,
          x,
          15.5,
          fill('#EE8A3C', `M${x - 0.7} 13.2h1.4v3.8h-1.4z`),
          fill('#F7AE6B', `M${x - 0.7} 14.2h.5v1.8h-.5z`),
        ),
      ),
    );
    const carrot =
      fill('#EE8A3C', 'M13 12.8v4.4C8.5 17.5 4 16.5 2.2 15c1.8-1.5 6.3-2.5 10.8-2.2z') +
      line('#D8742A', 0.7, 'M7 13.5v1.3M10 16.8v-1.3');
    const knife = fill('#C9D2D5', 'M12.8 17V8.5h1.6c1.3 2.4 1.3 5.6.2 8.5z') + fill(INK, 'M12.7 3h2v5.8h-2z');
    // The blade's lower end is at 17, the top of the board, when cut is 0. That happens twice in a
    // loop, at 0 and 0.5.
    return fill('#C99767', 'M.5 17h19v2.2H.5z') + carrot + slices.join('') + move(0, -4.4 * cut, knife);
  },

  sonic_run(time) {
    // Four puffs a quarter of a cycle apart, each running twice in a loop. The shift also sets how
    // high they rise: 1.4 units for the first, about 4 for the last.
    const puffs = [0, 0.25, 0.5, 0.75].map((shift) => {
      const gone = (time * 2 + shift) % 1;
      return fade(
        1.2 - gone,
        dot('#CBD3D6', 14 - 10 * gone, 14.5 - 3.5 * gone * (shift + 0.4), 1.5 + 2.6 * gone),
      );
    });
    const dashes = [5, 8.5, 12].map((y, n) => {
      const gone = (time * 2 + n / 3) % 1;
      return fade(Math.sin(Math.PI * gone), line(BLUE, 1.2, `M${16 - 9 * gone} ${y}h${3.5}`));
    });
    return dashes.join('') + puffs.join('') + dot('#B6C0C4', 15, 16, 2.2) + dot('#DDE3E5', 12, 16.5, 1.9);
  },

  /** A face that is hardly there any more. */
  squidward: () =>
    `<circle cx="10" cy="10" r="8" fill="${MIST}" fill-opacity=".55" stroke="#8E979E" stroke-width="1.3" stroke-dasharray="0.1 2.41" stroke-linecap="round"/>` +
    fade(0.75, dot(STEEL, 7.2, 8.6, 1.1)) +
    fade(0.4, dot(STEEL, 12.8, 8.6, 1.1)) +
    fade(0.55, line(STEEL, 1.2, 'M7.5 12.8h5')),

  smart(time) {
    const lit = between(time, 0.25, 0.35) - between(time, 0.85, 0.95);
    const half =
      'M10 7.5C8.8 6 6.3 6.3 5.7 8.1 3.9 8.3 3.1 10.2 3.7 11.7c-1.2 1.2-.9 3.3.6 4 .1 2 2 3 3.6 2.3.6 1.1 1.5 1.2 2.1.8z';
    const folds = line('#C26B7C', 0.9, 'M7 11c.9 0 1.4.6 1.5 1.3M6.3 14.6c.9.2 1.3-.2 1.7-.7');
    const brain = fill('#E89AA8', half) + folds;
    const bulb =
      fill(
        lit > 0.5 ? '#FFDB6E' : '#D9DEE0',
        'M10 .6c1.7 0 2.9 1.2 2.9 2.7 0 1.2-.9 1.7-1.2 2.6H8.3C8 5 7.1 4.5 7.1 3.3 7.1 1.8 8.3.6 10 .6z',
      ) + fill('#8E979E', 'M8.6 5.9h2.8V7H8.6z');
    // Only the left half of the brain is drawn; the factor -1 mirrors it, folds included, about x
    // 10. The bulb changes colour at once at 0.3 and 0.9, while its rays fade.
    return (
      brain +
      stretch(-1, 1, 10, 10, brain) +
      line('#C26B7C', 0.9, 'M10 8v10') +
      bulb +
      fade(lit, line(AMBER, 1.1, 'M4.8 3.3H3M15.2 3.3H17M5.6.8 4.5-.2M14.4.8l1.1-1'))
    );
  },

  loading(time) {
    const run = between(time, 0, 0.7);
    // The glass is the same upside down, so after half a turn the full lower part stands where the
    // upper one was at time 0, and the loop closes.
    const turned = 180 * between(time, 0.75, 1);
    const glass = fill(
      MIST,
      'M6 3.8h8c0 3.4-2.2 4.7-3.2 6.2 1 1.5 3.2 2.8 3.2 6.2H6c0-3.4 2.2-4.7 3.2-6.2-1-1.5-3.2-2.8-3.2-6.2z',
    );
    // The sand itself keeps its shape: the upper edge of the clip sinks from 4.5 to 8.5 and cuts
    // it away. The id can be fixed because index.ts makes a separate SVG of each frame.
    const upper = `<clipPath id="upper"><path d="M6.8 ${4.5 + 4 * run}h6.4V9.6H6.8z"/></clipPath><g clip-path="url(#upper)">${fill(AMBER, 'M6.9 4.5h6.2c-.5 2.5-2.2 3.5-3.1 4.9-.9-1.4-2.6-2.4-3.1-4.9z')}</g>`;
    const lower = fill(
      AMBER,
      `M6.8 16.2c.3-${3.2 * run} 1.8-${3.8 * run} 3.2-${3.8 * run}s2.9.0 3.2 ${3.8 * run}z`,
    );
    // No sand falls before the start or after 0.7, so the stream is gone before the glass turns.
    const stream = run > 0 && run < 1 ? line(AMBER, 0.6, 'M10 9.5v6') : '';
    return turn(
      turned,
      10,
      10,
      glass,
      upper,
      lower,
      stream,
      fill(BARK, 'M4.8 2h10.4v1.9H4.8zM4.8 16.1h10.4V18H4.8z'),
    );
  },

  mario_luigi(time) {
    // Goes through 0 to 3, a quarter of the loop each; the buttons are numbered clockwise from the
    // top.
    const lit = Math.floor(time * 4);
    const button = (x: number, y: number, colour: string, n: number) =>
      dot(lit === n ? colour : '#A5B0B4', x, y, lit === n ? 1.25 : 1.05);
    return (
      fill(
        '#4C5A5F',
        'M5.5 5.5h9C17.5 5.5 19 8 19.5 12c.3 2.5-.7 4-2.3 4-1.7 0-2.4-2.5-4-2.5H6.8c-1.6 0-2.3 2.5-4 2.5-1.6 0-2.6-1.5-2.3-4C1 8 2.5 5.5 5.5 5.5z',
      ) +
      line('#fff', 1.5, 'M5.8 7.8v3.4M4.1 9.5h3.4') +
      button(14.2, 7.5, GOLD, 0) +
      button(16.2, 9.5, RED, 1) +
      button(14.2, 11.5, GREEN, 2) +
      button(12.2, 9.5, BLUE, 3)
    );
  },
};
