/** How a description looks, whether it is read or written. */
export const LOOKS = [
  'px-0 py-0 text-md leading-[1.7] [&>*+*]:mt-3 [&_:is(li,blockquote)>*+*]:mt-1.5 [&_li+li]:mt-1',
  '[&_h1]:text-[22px] [&_h2]:text-[19px] [&_h3]:text-[16.5px] [&_:is(h1,h2,h3)]:leading-snug [&>:is(h1,h2,h3,h4):not(:first-child)]:mt-6',
  '[&_strong]:font-semibold [&_strong]:text-black [&_li]:pl-1 [&_li]:marker:text-faint [&_hr]:my-5 [&_hr]:border-line',
  // Code within a text, not that in blocks.
  '[&_:not(pre)>code]:text-[0.86em] [&_:not(pre)>code]:text-sent',
  // As in messages.
  '[&_.tableWrapper]:overflow-x-auto [&_.tableWrapper]:rounded-lg [&_.tableWrapper]:border [&_.tableWrapper]:border-line',
  '[&_table]:w-full! [&_table]:border-collapse [&_table]:text-sm [&_:is(th,td)]:min-w-24 [&_:is(th,td)]:px-3 [&_:is(th,td)]:py-2 [&_:is(th,td)]:text-left [&_:is(th,td)]:align-top',
  '[&_tr+tr]:border-t [&_tr+tr]:border-line [&_th]:bg-sunken [&_th]:font-semibold [&_.selectedCell]:bg-brand-tint',
  // The line to go on with is for those who can.
  '[&[contenteditable=false]>p:last-child:has(>.ProseMirror-trailingBreak:only-child)]:hidden',
].join(' ');
