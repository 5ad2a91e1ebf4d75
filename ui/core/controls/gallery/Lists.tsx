import { useState } from 'react';
import { Button } from '../Button';
import { VirtualList } from '../VirtualList';
import { Exhibit } from './Section';

/** Whoever reads in the middle stays there while older entries join above. */
export function Lists() {
  const [oldest, setOldest] = useState(1000);
  const readings = Array.from({ length: 10_000 - oldest }, (_, index) => oldest + index);
  return (
    <Exhibit caption={`${readings.length} readings`}>
      <div className="flex h-60 w-85 max-w-full flex-col rounded-lg border border-line">
        <VirtualList items={readings} keyOf={(reading) => reading} estimatedHeight={36} stayAtEnd>
          {(reading) => <p className="px-3 py-2">Reading {reading}</p>}
        </VirtualList>
      </div>
      <Button variant="outline" className="mt-3" onClick={() => setOldest(oldest - 10)}>
        Ten older ones
      </Button>
    </Exhibit>
  );
}
