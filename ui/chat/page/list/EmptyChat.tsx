/**
 * Fills the place of the messages with a drawing of two speech bubbles, a title and two lines of
 * text, all centred.
 */
interface EmptyChatProps {
  title: string;
  /** Two lines. */
  text: [string, string];
}

/**
 * The three dots in the front bubble are strokes of no length: only their round caps, as wide as
 * the stroke, make them visible. Screen readers skip the drawing and get the title and the text.
 */
export const EmptyChat = ({ title, text: [first, second] }: EmptyChatProps) => (
  <div className="grid min-h-0 flex-1 place-content-center justify-items-center p-8 text-center">
    <svg className="h-24 w-33" viewBox="0 0 132 96" aria-hidden="true" strokeWidth="1.35">
      <path
        className="fill-ground stroke-edge"
        d="M12 4h72a8 8 0 0 1 8 8v34a8 8 0 0 1-8 8H30L14 66.5V54h-2a8 8 0 0 1-8-8V12a8 8 0 0 1 8-8z"
      />
      <path className="stroke-edge" strokeLinecap="round" strokeWidth="5" d="M20 21h46M20 35h30" />
      <path
        className="fill-surface stroke-edge"
        d="M62 36h58a8 8 0 0 1 8 8v26a8 8 0 0 1-8 8h-3v12.5L102 78H62a8 8 0 0 1-8-8V44a8 8 0 0 1 8-8z"
      />
      <path className="stroke-edge" strokeLinecap="round" strokeWidth="7" d="M76 57h0M91 57h0M106 57h0" />
    </svg>
    <h2 className="mt-5 text-lg font-semibold">{title}</h2>
    <p className="mt-1 text-base text-quiet">
      {first}
      <br />
      {second}
    </p>
  </div>
);
