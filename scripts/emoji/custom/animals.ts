/*
 * Each drawing turns a moment of its loop into one string of picture fragments, using the helpers
 * from the parts module. Fragments are joined from back to front, so whatever comes later covers
 * what came before, and changing the order changes what is hidden. Movement comes from wrapping
 * finished fragments in move, turn, stretch or scale. The drawings share only colours and keep
 * nothing between calls, so the same time gives the same picture. Where a loop has to close, the
 * movement is back at its start when time reaches 1.
 */
import {
  AMBER,
  BARK,
  BLUE,
  between,
  type Drawing,
  dot,
  fade,
  fill,
  GREEN,
  INK,
  line,
  move,
  peak,
  RED,
  scale,
  stretch,
  swing,
  turn,
} from './parts.ts';

const FUR = '#A9764F';
const PALE = '#E6C9A8';

export const animals: Record<string, Drawing> = {
  /** A mongrel with hanging ears that is glad to see somebody. */
  doge(time) {
    const tail = turn(24 * swing(time, 3), 15, 15, line(FUR, 2.2, 'M15 15.5c2.5-.5 3-2.5 2.5-4.5'));
    // Side is -1 for the left ear and 1 for the right. It mirrors both the pivot, at x 4 or 12,
    // and the angle, so the ears flap in opposite directions, in time with the tail.
    const ear = (side: number) =>
      turn(
        side * 5 * swing(time, 3),
        8 + side * 4,
        5,
        fill(
          BARK,
          side < 0
            ? 'M4.6 4.5C2.5 5 2 8 2.8 10.5c1.5.6 2.7-.5 2.9-2.5z'
            : 'M11.4 4.5C13.5 5 14 8 13.2 10.5c-1.5.6-2.7-.5-2.9-2.5z',
        ),
      );
    const head = fill(FUR, 'M8 3c3 0 4.5 2 4.5 4.8S11 12.5 8 12.5 3.5 10.6 3.5 7.8 5 3 8 3z');
    const muzzle =
      fill(PALE, 'M8 8c1.8 0 2.8 1 2.8 2.3S9.6 12.5 8 12.5s-2.8-1-2.8-2.2S6.2 8 8 8z') +
      dot(INK, 8, 8.7, 1) +
      fill(RED, 'M7.2 11.2h1.6v1.5a.8.8 0 0 1-1.6 0z');
    const body =
      fill(FUR, 'M6 11h5c3.5 0 5.5 2.5 5.5 5.5V19H5v-5z') +
      fill(PALE, 'M5 13.5c2 1 4 .8 5-.3V19H5z') +
      line(BARK, 0.7, 'M7.5 16v3M12.5 16.5V19');
    // The tail comes first so that the body hides its root. Everything on the head shares one move
    // and bobs as a piece.
    return (
      tail +
      body +
      move(
        0,
        0.3 * swing(time, 6),
        head,
        ear(-1),
        ear(1),
        dot(INK, 6.2, 6.8, 0.8),
        dot(INK, 9.8, 6.8, 0.8),
        muzzle,
      )
    );
  },

  // Takes no time, so it is a still picture. The tail lies at the back, and the arm comes last so
  // that it reaches over the belly to the edge of the nut.
  squirrel: () =>
    fill(
      '#C9703A',
      'M12 18c5.5 0 7.5-4 7-8.5C18.6 5.5 16 3 13.5 3.5c-2 .4-2.4 2.5-1 3.5 2.2 1.5.2 4.5-1.5 6z',
    ) +
    fill('#DB8449', 'M9 8.5c3 0 5 3 5 6.2 0 2.5-1.5 4.3-4.5 4.3H5.5c0-1.3.8-2 2-2C6 15 6 12 6.5 10z') +
    fill(
      '#DB8449',
      'M3.8 3.2 5 1.5l1.2 1.7C8.5 3.5 10 5 10 7c0 2.2-1.8 3.8-4.2 3.8C3.5 10.8 2 9 2 7.2c0-2 .8-3.4 1.8-4z',
    ) +
    fill('#F6E3CE', 'M8 12c1.5 0 2.3 1.5 2.3 3S9.3 18 8 18s-1.3-4.5 0-6z') +
    dot(INK, 5.5, 6.2, 0.9) +
    dot(INK, 2.3, 7.6, 0.6) +
    fill(AMBER, 'M3.2 13.2h3.6c0 2-.7 3.3-1.8 3.9-1.1-.6-1.8-1.9-1.8-3.9z') +
    fill(BARK, 'M2.8 13.2c0-1.2 1-1.9 2.2-1.9s2.2.7 2.2 1.9z') +
    line('#DB8449', 1.3, 'M8.2 12.5 6.8 14'),

  parrot(time) {
    // Cutting off the negative half of the swing makes the head dip one way and rest in between,
    // instead of rocking back past upright.
    const nod = 14 * Math.max(0, swing(time, 2));
    const body =
      fill(GREEN, 'M7 8c0-3 2-5 4.5-5S16 5 16 8.5c0 4-2 6.5-4.5 7.5L9 20l-.5-5.5C7.5 13 7 10.5 7 8z') +
      fill('#2F8A55', 'M12 8c2.5.3 3.7 2 3.5 4.5-.8 2-2 3-3.5 3.5-1.5-2.5-1.5-5.5 0-8z') +
      fill(RED, 'M9 17l1.5-1.5 1 .5L9.5 20H9z');
    const head =
      fill(GREEN, 'M11 1c2.8 0 4.7 1.8 4.7 4.3 0 2.3-2 4.2-4.7 4.2S6.5 7.6 6.5 5.3C6.5 2.8 8.2 1 11 1z') +
      dot('#fff', 9.5, 4.8, 1.5) +
      dot(INK, 9.3, 4.9, 0.8) +
      fill(AMBER, 'M7.3 4.2C5 4.2 4 5.7 4.3 8.2c.9-.2 2-.6 3-1.2z');
    // The perch goes behind the body and the toes in front of both, so that the bird appears to
    // grip it.
    return (
      line(BARK, 1.6, 'M2 16.5h16') +
      body +
      line(AMBER, 1, 'M10 15.8v1.3M12 15.8v1.3') +
      turn(-nod, 12, 8, head)
    );
  },

  luffy_duck(time) {
    const duck =
      fill(
        '#F7C64F',
        'M10.5 3c2 0 3.5 1.5 3.5 3.5 0 1.2-.5 2-1.2 2.7 2.2-.3 4-1 5.2-2.2.6 4.5-1.5 8.5-7 8.5-4.5 0-7-2-7-4.5 0-1 .5-1.8 1.3-2.5 1 .8 2 1 3 .8C7.5 8.5 7 7.6 7 6.5 7 4.5 8.5 3 10.5 3z',
      ) +
      fill('#EE8A3C', 'M7.2 5.5 4 6.8l3 1.2z') +
      dot(INK, 9.6, 5.8, 0.9) +
      line('#E0A334', 1, 'M9.5 11.5c1.5 1.3 3.8 1.3 5 0');
    // One wave is 5 wide and the surface slides by exactly 5 before the remainder wraps, so the
    // jump back is not seen. Six waves make 30: starting between -7 and -2, they end between 23
    // and 28 and cover the width throughout. With a shift of 0.5 the front water starts at -4.5
    // when the back one is at -7.
    const water = (colour: string, y: number, shift: number) => {
      const crests = 'q1.25-1.6 2.5 0t2.5 0'.repeat(6);
      return fill(colour, `M${5 * ((time + shift) % 1) - 7} ${y}${crests}V22h-30z`);
    };
    return (
      move(0, 0.6 * swing(time), turn(4 * swing(time, 1, 0.25), 11, 14, duck)) +
      water(BLUE, 15.6, 0) +
      water('#3E8ECB', 18, 0.5)
    );
  },

  sonic_idle(time) {
    // The first ramp brings the sniffing in, and the second has silenced it by 0.7, which leaves a
    // pause before the loop starts over.
    const sniff = Math.max(0, swing(time, 4)) * between(time, 0, 0.1) * (1 - between(time, 0.55, 0.7));
    const spines = fill(
      '#7A553B',
      'M4 15.5 2 14.8l1.5-1.3L2 12l2-.8-.8-2 2.2.1L5 7l2.2.9L7.7 5.5l1.8 1.6 1.3-2.1 1.2 2.1 2-1.3.2 2.4L17 8l-1 3 1 5H4z',
    );
    const face =
      fill(PALE, 'M12 9.5c3-.5 5.5 1.5 7 4.5-.3 1.3-1.5 2-3.5 2H11c-1.5-2-1-5.5 1-6.5z') +
      dot(INK, 14.3, 12, 0.8) +
      dot(FUR, 12.3, 10.2, 1.1);
    // At rest the nose sits at 18.8, 13.7; at a full sniff it reaches 19.3, 12.6, on top of the
    // turn it shares with the face.
    const nose = dot(INK, 19 - 0.2 + 0.5 * sniff, 13.7 - 1.1 * sniff, 1);
    return spines + turn(-4 * sniff, 11, 14, face, nose) + line(FUR, 1.5, 'M7 16.5v.8M11 16.5v.8M15 16.5v.8');
  },

  /** It has been a long day. */
  sad_slam(time) {
    // Rises from 0 to 1 between 0.15 and 0.42, holds while the head lies there, and returns to 0
    // by the end so that the loop closes.
    const down = between(time, 0.15, 0.42) - between(time, 0.85, 1);
    const eyes =
      down > 0.8
        ? line(INK, 1, 'M5.8 7.6c.5.6 1.7.6 2.2 0M12 7.6c.5.6 1.7.6 2.2 0')
        : dot(INK, 7, 7.3, 1) + dot(INK, 13, 7.3, 1);
    const head =
      fill('#9AA5AB', 'M4 8V2.5l3.3 1.9a8 8 0 0 1 5.4 0L16 2.5V8c.6 3.2-2.2 5.5-6 5.5S3.4 11.2 4 8z') +
      fill('#E9B8BE', 'M5 4.5l1.5.9L5 6.5zM15 4.5l-1.5.9L15 6.5z') +
      eyes +
      fill('#D98A95', 'M9.2 9h1.6L10 9.9z') +
      line(INK, 0.8, 'M8.5 11.6c.8-.9 2.2-.9 3 0');
    // Starts just before the head is fully down at 0.42, so the marks beside it flash with the
    // impact.
    const thud = peak(time, 0.38, 0.55);
    return (
      fill('#86929A', 'M6.5 11h7l1.5 7H5z') +
      move(0, 4 * down, turn(9 * down, 10, 12, head)) +
      fill(BARK, 'M0 16.8h20V20H0z') +
      fade(thud, line(AMBER, 1.1, 'M2.5 15 1 13.5M17.5 15l1.5-1.5'))
    );
  },

  sheep_jump(time) {
    const x = -11 + 31 * time;
    // The clamp keeps the sheep on the ground before 0.2 and after 0.8; in between, half a sine
    // wave peaks at 0.5. At 0.35 the height is about 0.71, which lifts it by 4.6 of the full 6.5.
    const height = Math.max(0, Math.sin(Math.PI * Math.min(1, Math.max(0, (time - 0.2) / 0.6))));
    // Leans back to -18 for the take-off, tips over to 18 by 0.8 for the landing, and is level
    // again at 0.9. The middle factor fades out the backward lean while the forward one grows;
    // without it the two would cancel out.
    const tilt =
      18 *
      (between(time, 0.45, 0.8) -
        between(time, 0.15, 0.35) * (1 - between(time, 0.45, 0.6)) -
        between(time, 0.8, 0.9));
    const wool = [
      [4, 6],
      [7, 4.5],
      [9.5, 6],
      [9, 8.5],
      [6, 9],
      [3.5, 8],
    ]
      .map(([cx = 0, cy = 0]) => dot('#E4EAEC', cx, cy, 2.3))
      .join('');
    const sheep =
      line('#4C5659', 1.2, 'M4.5 10v2.3M8.5 10v2.3') +
      wool +
      dot('#4C5659', 11.3, 5.6, 1.9) +
      dot('#fff', 11.9, 5.2, 0.5);
    const fence = line(BARK, 1.4, 'M7.5 11v8M12.5 11v8M5 13.2h10M5 16.2h10');
    // The sheep follows the fence and so passes in front of it. Its legs end at 12.3, and the
    // resting offset of 6.2 puts them at 18.5, just above the grass.
    return fill('#8CC79F', 'M0 18.8h20V20H0z') + fence + move(x, 6.2 - 6.5 * height, turn(tilt, 7, 7, sheep));
  },

  /** Somebody under a bedsheet, dressed for the evening. */
  ghost(time) {
    // Stretches in height alone, measured from y 4 near the top of the sheet, so the head hardly
    // changes while the hem, 13.5 further down, moves by up to 0.7. The face stays outside and
    // keeps its shape.
    const hem = stretch(
      1,
      1 + 0.05 * swing(time, 2),
      10,
      4,
      fill('#DFE5E8', 'M3.5 17.5V9.3a6.5 6.5 0 0 1 13 0v8.2l-2.2-1.7-2.1 1.7-2.2-1.7-2.2 1.7-2.1-1.7z'),
    );
    const face =
      dot(INK, 7.6, 8.5, 1.1) +
      dot(INK, 12.4, 8.5, 1.1) +
      fill(RED, 'm10 12.6-2.6-1.4v2.8zM10 12.6l2.6-1.4v2.8z') +
      dot('#B93035', 10, 12.6, 0.7);
    // The slight shrinking leaves room for the drifting: even fully stretched and at its lowest,
    // the hem stays above 19.
    return move(0.8 * swing(time), 1.1 * swing(time, 2, 0.1), scale(0.94, 10, 10, hem, face));
  },
};
