/*
 * Tries out a virtual list with about a thousand made-up readings of uneven height. The buttons
 * add items at either end, take room away below the list, scroll to a certain reading, and build
 * the list anew at the place where it was left. The items are plain numbers worked out from a span
 * on each render, and each number is its own key.
 */
import { useRef, useState } from 'react';
import { resolveAssetUrl } from '../../assets';
import { Button } from '../Button';
import { VirtualList, type VirtualListHandle, type VirtualListProps } from '../VirtualList';
import { Exhibit } from './Section';

const WORDS = 'The post is straight, the water stands at 1.42 m and the gauge was cleaned on Tuesday. ';

/** Readings of different lengths, some with a picture whose height nobody knows before it is there. */
function Reading({ number }: { number: number }) {
  // The remainder gives none to three sentences: 9001 has one, 9003 three, 9004 an empty
  // paragraph. Every fifth reading has a picture, and its number in the address makes each address
  // different.
  return (
    <article aria-label={`Reading ${number}`} className="px-3 py-2">
      <p className="font-medium">Reading {number}</p>
      <p>{WORDS.repeat(number % 4)}</p>
      {number % 5 === 0 && <img src={`${resolveAssetUrl('file_icons/PNG.png')}?reading=${number}`} alt="" />}
    </article>
  );
}

/** Anyone who reads in the middle stays there while others join, and anyone who reads the newest goes on seeing them. */
export function Lists() {
  const list = useRef<VirtualListHandle>(null);
  // The first number is included and the second is not: 9000 and 10,000 give 1000 readings, up to
  // 9999. A new one then adds 10,000 at the end, while fifty older ones move the start to 8950.
  const [[oldest, newest], setSpan] = useState([9000, 10_000]);
  const [isWriting, setWriting] = useState(false);
  // The visit is the key of the list, so raising it makes React drop the old list and mount a new
  // one, which gets the new startAt. The anchor is taken from the old list in the click handler,
  // while that is still mounted.
  const [[visit, startAt], setVisit] = useState<[number, VirtualListProps<number>['startAt']]>([1, 'end']);
  // Keys follow the number and not the position: 9400 is at index 400 at first and at 450 after
  // fifty older ones, yet scrollToKey(9400) means the same reading.
  const readings = Array.from({ length: newest - oldest }, (_, index) => oldest + index);
  return (
    <Exhibit caption={`${readings.length} readings`}>
      <div className="flex h-90 w-120 max-w-full flex-col rounded-lg border border-line">
        <VirtualList
          key={visit}
          ref={list}
          items={readings}
          keyOf={(reading) => reading}
          estimatedHeight={60}
          startAt={startAt}
          before={<p className="p-3 text-faint">There may be older ones.</p>}
        >
          {(reading) => <Reading number={reading} />}
        </VirtualList>
        {isWriting && <p className="h-45 border-t border-line p-3">Somebody writes a long remark.</p>}
      </div>
      <div className="mt-3 flex gap-2">
        <Button variant="outline" onClick={() => setSpan([oldest - 50, newest])}>
          Fifty older ones
        </Button>
        <Button variant="outline" onClick={() => setSpan([oldest, newest + 1])}>
          A new one
        </Button>
        <Button variant="outline" onClick={() => setWriting(!isWriting)}>
          Write
        </Button>
        <Button variant="outline" onClick={() => list.current?.scrollToKey(9400, 'center', { smooth: true })}>
          Reading 9400
        </Button>
        <Button variant="outline" onClick={() => setVisit([visit + 1, list.current?.computeScrollAnchor()])}>
          Come back
        </Button>
      </div>
    </Exhibit>
  );
}
