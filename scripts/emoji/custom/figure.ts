/*
 * Draws the speech bubble with a face in its moods and acts, each entry turning a moment of the
 * loop into SVG markup. The time becomes amounts through between, peak and swing, and these drive
 * move, turn, scale and fade. Pieces joined later are painted over earlier ones, so their order
 * decides what hides what. Nothing is kept between calls: index.ts asks for times from 0 to just
 * under 1, in whatever order the loop begins.
 */
import {
  AMBER,
  BARK,
  BLUE,
  between,
  bubble,
  type Drawing,
  dot,
  drop,
  EYES,
  FROWN,
  fade,
  fill,
  GOLD,
  hand,
  INK,
  line,
  MINT,
  move,
  peak,
  question,
  RED,
  SKIN,
  SMILE,
  scale,
  stretch,
  swing,
  turn,
  wall,
} from './parts.ts';

/** Pictures of the house figure. */
export const figure: Record<string, Drawing> = {
  peek(time) {
    const up = between(time, 0.05, 0.25) - between(time, 0.8, 0.95);
    // The sum goes 0, 1, -1, 0, so the pupils look 0.9 to the right, then 0.9 to the left, and are
    // centred again by 0.8, when the figure starts to sink.
    const look = 0.9 * (between(time, 0.3, 0.4) - 2 * between(time, 0.5, 0.62) + between(time, 0.72, 0.8));
    const eyes = dot('#fff', 7.2, 8, 2.2) + dot('#fff', 12.8, 8, 2.2);
    const pupils = move(look, 0, dot(INK, 7.2, 8.2, 1.1), dot(INK, 12.8, 8.2, 1.1));
    // The body's top is at 3: lowered by 9 it lies at 12, just where the wall begins. The wall has
    // to come last to hide it.
    return move(0, 9 - 9 * up, bubble(eyes + pupils)) + wall(0, 20, 12, 8);
  },

  welcome(time) {
    const open = between(time, 0, 0.2) - between(time, 0.85, 1);
    const wave = turn(14 * swing(time, 4), 10, 17, hand());
    const inside = move(1.6, 3.2, scale(0.56, 10, 10, wave));
    // The door is painted last and shrinks towards its left edge at x 4: fully open, 12 units
    // become 2.4.
    return (
      fill(BARK, 'M2.5 1h15v18h-15z') +
      fill('#F9E9C4', 'M4 2.5h12V19H4z') +
      fade(between(open, 0.3, 0.8), inside) +
      stretch(1 - 0.8 * open, 1, 4, 10, fill('#12715B', 'M4 2.5h12V19H4z'), dot(GOLD, 14, 11, 0.9))
    );
  },

  mario_run(time) {
    const leg = (shift: number) => {
      const ahead = swing(time, 2, shift);
      // A quarter of a cycle ahead of the stride: the foot is in the air while it swings forward
      // and down while it goes back.
      const lifted = Math.max(0, swing(time, 2, shift + 0.25));
      return line(
        INK,
        1.2,
        `M10 13.5L${10 + 2.6 * ahead} ${16 - lifted}l${-1.2 + ahead} ${2.6 - 1.5 * lifted}h1.2`,
      );
    };
    // The shift also picks the side: 0 is the right arm, 0.5 the left, which makes them swing
    // against each other.
    const arm = (shift: number) =>
      line(INK, 1.1, `M${shift ? 4 : 16} 9.5l${(shift ? -1 : 1) * 2} ${1.5 * swing(time, 2, shift)}`);
    const band = fill(RED, 'M2 4.8h16v2H2z') + line(RED, 1.2, `M2.3 5.8-.2 ${4.8 + swing(time, 4)}`);
    const body = scale(0.8, 10, 9, bubble(EYES + SMILE + band));
    return leg(0) + leg(0.5) + move(0, -1 - 0.8 * Math.abs(swing(time, 2)), arm(0), arm(0.5), body);
  },

  gojo(time) {
    // The hood does not fade but switches at 0.5, near times 0.185 and 0.87, while the puffs
    // painted over it are almost at their largest.
    const there = between(time, 0.12, 0.25) - between(time, 0.82, 0.92);
    const puff = (from: number) => {
      const size = 3.5 * peak(time, from, from + 0.3);
      return [
        [4, 12],
        [8, 6],
        [13, 7],
        [16, 13],
        [10, 14],
      ]
        .map(([x = 0, y = 0]) => dot('#D5DADC', x, y, size))
        .join('');
    };
    // With 38 frames in the loop of 3 seconds, three of them fall into this gap.
    const blink = time > 0.5 && time < 0.56;
    const eyes = blink ? line(INK, 1.2, 'M6.2 8.2h2.4M11.4 8.2h2.4') : EYES;
    const hood =
      bubble('', '#30383B') + fill(MINT, 'M4.5 6h11a1.5 1.5 0 0 1 0 4.4h-11a1.5 1.5 0 0 1 0-4.4z') + eyes;
    return (
      (there > 0.5 ? hood + line('#30383B', 1.4, 'M17.5 5l2-1.5M17.5 6l2 .8') : '') + puff(0) + puff(0.7)
    );
  },

  angry(time) {
    const brows = line(INK, 1.2, 'm5.8 6.2 2.8 1.3M14.2 6.2l-2.8 1.3');
    // Each puff is fully transparent when it wraps round, which hides its jump back to the head.
    const steam = [0, 0.33, 0.66].flatMap((shift) => {
      const gone = (time + shift) % 1;
      return [-1, 1].map((side) =>
        fade(1 - gone, dot('#C9CFD1', 10 + side * (7 + 3 * gone), 3.5 - 3 * gone, 0.8 + 1.3 * gone)),
      );
    });
    const shaking = move(0.35 * swing(time, 6), 1.5, bubble(brows + EYES + FROWN, '#EF8B86'));
    return steam.join('') + shaking;
  },

  cry(time) {
    // A tear stays opaque for the first third of its fall and is gone at the end, before it starts
    // again at the eye.
    const tears = [0].flatMap((shift) => {
      const fallen = (time + shift) % 1;
      return [6.7, 13.3].map((x) => fade(1.5 - 1.5 * fallen, drop(x, 10.5 + 7 * fallen)));
    });
    const eyes = line(INK, 1.3, 'M5.8 8.6c.6-1 2.2-1 2.8 0M11.4 8.6c.6-1 2.2-1 2.8 0');
    const mouth = fill(INK, `M7.8 13c0-2.6 4.4-2.6 4.4 0z`);
    return (
      bubble(eyes + mouth) +
      fade(0.45, fill(BLUE, 'M5.9 9.5h1.6v5.5H5.9zM12.5 9.5h1.6v5.5h-1.6z')) +
      tears.join('')
    );
  },

  confused(time) {
    const marks = [0, 1 / 3, 2 / 3].map((shift) => {
      const angle = 2 * Math.PI * (time + shift);
      const near = Math.sin(angle);
      const mark = question(AMBER, 10 + 8 * Math.cos(angle), 5 + 2.2 * near, 0.75 + 0.2 * near);
      return { near, mark };
    });
    // The comparison with 0 is made first, then matched with the side. Marks in front are painted
    // after the figure, the others before it.
    const side = (isNear: boolean) =>
      marks
        .filter(({ near }) => near > 0 === isNear)
        .map(({ mark }) => mark)
        .join('');
    const mouth = line(INK, 1.2, 'M8 11.8c1.2-1 2.4.4 4-.6');
    return (
      side(false) +
      move(0, 3, scale(0.88, 10, 10, turn(4 * swing(time), 10, 10, bubble(EYES + mouth)))) +
      side(true)
    );
  },

  headbang(time) {
    const hit = between(time, 0.1, 0.3) - between(time, 0.38, 0.6);
    const eyes = line(INK, 1.2, 'm5.8 7.4 2 1-2 1M14.2 7.4l-2 1 2 1');
    const face = bubble(eyes + FROWN);
    const stars = peak(time, 0.28, 0.5);
    // The wall covers whatever part of the face reaches past x 15, and the stars, brightest at
    // 0.39, go on top.
    return (
      move(-1.6 + 2.6 * hit, 3, turn(14 * hit, 6, 16, scale(0.68, 4, 10, face))) +
      wall(15, 5, 0, 20) +
      fade(stars, line(AMBER, 1.2, 'M13.5 4.5 12 3M14 7.5l-2-.2M14.2 2.8l-.2-2'))
    );
  },

  luffy_what: () =>
    question(AMBER, 15, 4.4, 1.25) +
    move(-1.5, 3.5, turn(-14, 10, 10, scale(0.8, 10, 10, bubble(EYES + line(INK, 1.2, 'M8.5 11.5h3'))))),

  dealwithit(time) {
    const worn = between(time, 0.1, 0.5);
    const lifted = between(time, 0.92, 1);
    const glasses =
      line('#23282A', 0.9, 'M3 7.5 5 8M17 7.5 15 8M9 8.2h2') +
      dot('#23282A', 7, 8.5, 2.3) +
      dot('#23282A', 13, 8.5, 2.3) +
      line('#6C7A80', 0.8, 'M6 7.8l1-.8M12 7.8l1-.8');
    // Comparing with exactly 1 works because between clamps its result. The smirk lasts from 0.5
    // to 0.92, until the glasses begin to fade.
    const mouth =
      worn === 1 && !lifted ? line(INK, 1.2, 'M8.2 12.5c1.2.8 2.8.6 3.8-.6') : line(INK, 1.2, 'M8.5 12.3h3');
    return bubble(EYES + mouth) + fade(1 - lifted, move(0, -10 + 10 * worn, glasses));
  },

  fake_happy(time) {
    const held = between(time, 0.15, 0.35) - between(time, 0.75, 0.95);
    const mask =
      fill(GOLD, 'M5.5 9.5h9a1 1 0 0 1 1 1v2.5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-2.5a1 1 0 0 1 1-1z') +
      line(INK, 1.2, 'M7 11c1.5 1.7 4.5 1.7 6 0') +
      line(BARK, 1.1, 'M10 14.2V21');
    return bubble(EYES + FROWN) + move(0, 9 - 9 * held, mask);
  },

  bored(time) {
    const clock =
      dot('#8E979E', 8, 7.5, 6.8) +
      dot('#fff', 8, 7.5, 5.5) +
      line(INK, 1.1, 'M8 7.5V4.2') +
      dot(INK, 8, 7.5, 0.8);
    const slow = turn(360 * time, 8, 7.5, line(RED, 1, 'M8 7.5l3 1.7'));
    const finger = line(SKIN, 2.6, 'M19 14.8l-7 2.4');
    // Cutting off the negative half of the wave lets the finger rest on the table for half of each
    // beat.
    const tapping = turn(14 * Math.max(0, swing(time, 3)), 19, 15, finger, dot(SKIN, 18.6, 15.6, 2.6));
    return clock + slow + fill(BARK, 'M0 18.4h20V20H0z') + tapping;
  },
};
