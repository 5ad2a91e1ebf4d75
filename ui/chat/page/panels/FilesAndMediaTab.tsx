/*
 * Shows the media of a chat, as an overview or filtered by kind, with search, order and a gallery
 * for pictures. Two live lists, one of images and one of files, are merged by `arrangedMedia` into
 * one row of entries, and each view takes its part of that. Both lists load page by page, and
 * since search and order work only on what is loaded, a search or the order 'Oldest' makes the
 * component fetch all that is left of the lists in question. `ends` ties this together: it says
 * which lists matter for the filter and how far each has come.
 */
import { ArrowDownWideNarrow, ChevronDown, FileSearch, Images } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { Button, Dots, ListEnd, Menu, MenuItem, SearchField, Skeleton, Tabs } from '../../../core/controls';
import { type LiveList, type Rest, useLiveList } from '../../../core/data/live-list';
import { type MediaMessage, mediaList } from '../../data/media-lists';
import type { ChatId } from '../../data/state/chats';
import { ImageGallery } from '../../messages/media/viewers';
import { formatShortDate } from './dates';
import { FileRows, MediaStrip, PictureGrid, VideoCards } from './MediaViews';
import { arrangedMedia, type MediaEntry, type MediaOrder } from './media-entries';
import { NothingThere, TabPage, TabPanel } from './TabPanel';

export type MediaFilter = 'All' | 'Photos' | 'Videos' | 'Files';

const FILTERS = (['All', 'Photos', 'Videos', 'Files'] as const).map((value) => ({ value, label: value }));
/**
 * There is no entry for 'All', so that filter has to be handled before anything is looked up here.
 */
const KINDS = { Photos: 'image', Videos: 'video', Files: 'file' } as const;
const ORDERS: readonly MediaOrder[] = ['Newest', 'Oldest'];

interface FilesAndMediaTabProps {
  chat: ChatId;
  onGoToMessage(id: string): void;
}

/** Every picture, video and file that was shared in a chat. */
export function FilesAndMediaTab({ chat, onGoToMessage }: FilesAndMediaTabProps) {
  const [filter, setFilter] = useState<MediaFilter>('All');
  const [search, setSearch] = useState('');
  const [order, setOrder] = useState<MediaOrder>('Newest');
  const [opened, setOpened] = useState<MediaEntry>();
  // Videos are among the files.
  const lists = { images: mediaList(chat, 'images'), files: mediaList(chat, 'files') };
  // Both lists are read under every filter, because hooks cannot be called conditionally. `ends`
  // decides below which of them counts.
  const images = useLiveList(lists.images);
  const files = useLiveList(lists.files);
  // Beyond saving work, the memo keeps the entries the same objects from one render to the next.
  // `pictures.indexOf(opened)` depends on that, as it finds the opened picture by identity.
  const entries = useMemo(
    () => arrangedMedia([...images.items, ...files.items], search, order),
    [images.items, files.items, search, order],
  );
  const shown = filter === 'All' ? entries : entries.filter(({ kind }) => kind === KINDS[filter]);
  // Taken from all entries and not from `shown`, so the gallery opened from the overview steps
  // through every loaded picture that fits the search, in the chosen order.
  const pictures = entries.filter(({ kind }) => kind === 'image');

  // What is searched for, or the oldest, may be further back than what is loaded.
  const needsAll = search.trim() !== '' || order === 'Oldest';
  // Whether the view runs to the end of its lists. It is false only for the plain overview: 'All',
  // newest first, nothing searched for. There a list that already has items is not continued,
  // unless it failed.
  const isComplete = filter !== 'All' || needsAll;
  // The lists that can add to the current filter: 'All' has both, 'Photos' only the images,
  // 'Videos' and 'Files' only the files. Each end carries the items and the `rest` of its list,
  // and its `what` is used as key and in the wording.
  const ends = [
    filter !== 'Videos' && filter !== 'Files' && { what: 'photos', list: lists.images, ...images },
    filter !== 'Photos' && { what: 'files', list: lists.files, ...files },
  ].filter((end) => end !== false);
  // Only lists that are waiting are asked. One that is loading would be asked twice, and one that
  // failed would be asked again after every render, without end.
  const unfinished = needsAll ? ends.filter(({ rest }) => rest === 'waiting') : [];
  // Has no dependency list on purpose: it runs after each render, so when a page arrives and the
  // tab is drawn anew, the next page is asked for, until no list is left waiting.
  useEffect(() => {
    for (const { list } of unfinished) void list.loadMore();
  });
  // Keeps "No matches" from appearing too early. With a search for "plan" and the files still
  // waiting or loading, this is false and the page with its loading signs stays. A list that
  // failed is not over either, so its end remains on the page. In the plain overview a list with
  // items counts as over although more could be loaded.
  const isOver = ends.every(({ rest, items }) => rest === 'none' || (!isComplete && items.length > 0));

  return (
    <TabPanel label="Files & media">
      <header className="flex h-14 shrink-0 items-center gap-3 border-b border-line pr-6 pl-8 max-xl:pr-4 max-xl:pl-4">
        <SearchField
          value={search}
          onChange={setSearch}
          placeholder="Search files and media"
          aria-label="Search files and media"
          className="w-65 min-w-0"
        />
        <Tabs
          label="Kind"
          look="filter"
          tabs={FILTERS}
          value={filter}
          onChange={setFilter}
          className="shrink-0"
        />
        <span className="flex-1" />
        <Menu
          align="end"
          className="min-w-36"
          trigger={
            <Button variant="quiet">
              <ArrowDownWideNarrow />
              {order}
              <ChevronDown className="size-3.5 text-faint" />
            </Button>
          }
        >
          {ORDERS.map((one) => (
            <MenuItem key={one} chosen={one === order} onSelect={() => setOrder(one)}>
              {one}
            </MenuItem>
          ))}
        </Menu>
      </header>
      {shown.length === 0 && isOver ? (
        <NothingThere {...nothing(filter, search)} />
      ) : (
        <TabPage className="space-y-7">
          {filter === 'All' && (
            <Overview
              entries={entries}
              onFilter={setFilter}
              onOpen={setOpened}
              onGoToMessage={onGoToMessage}
            />
          )}
          {filter === 'Photos' && (
            <PictureGrid entries={shown} onOpen={setOpened} onGoToMessage={onGoToMessage} />
          )}
          {filter === 'Videos' && <VideoCards entries={shown} onGoToMessage={onGoToMessage} />}
          {filter === 'Files' && <FileRows entries={shown} onGoToMessage={onGoToMessage} />}
          {ends.map(({ what, list, rest, items }) => (
            <MoreMedia
              key={what}
              what={what}
              list={list}
              // The overview shows the beginning of each list.
              rest={isComplete || items.length === 0 || rest === 'failed' ? rest : 'none'}
              isFirst={shown.length === 0}
            />
          ))}
        </TabPage>
      )}
      <ImageGallery
        chatViewerLayout
        images={pictures.map((entry) => ({
          src: entry.url,
          alt: entry.fileName,
          sender: {
            senderName: entry.senderName,
            senderAvatar: entry.senderAvatar,
            timeLabel: formatShortDate(entry.createdAt),
          },
        }))}
        isOpen={opened !== undefined}
        initialIndex={opened && pictures.indexOf(opened)}
        onClose={() => setOpened(undefined)}
        onViewInChat={(index) => {
          setOpened(undefined);
          // The index counts within `pictures`, the same array the gallery was given, so the two
          // must not be filtered differently.
          onGoToMessage(pictures[index]?.messageId ?? '');
        }}
      />
    </TabPanel>
  );
}

/**
 * A search comes before the filter: whatever the kind, an empty result is then put down to the
 * words searched for.
 */
function nothing(filter: MediaFilter, search: string) {
  if (search)
    return {
      icon: <FileSearch className="size-8" />,
      title: 'No matches',
      text: 'Try a different name.',
    };
  // The filter's own name goes into the title, so 'Photos' gives "No photos yet".
  return {
    icon: <Images className="size-8" />,
    title: filter === 'All' ? 'No files or media yet' : `No ${filter.toLowerCase()} yet`,
    text: 'Files, photos and videos shared in this chat will appear here.',
  };
}

interface MoreMediaProps {
  what: string;
  list: LiveList<MediaMessage>;
  rest: Rest;
  /** Nothing is there yet that would tell what comes. */
  isFirst: boolean;
}

/**
 * Before anything is shown, four square placeholders hint at the media to come. Below entries that
 * are already there, small dots are enough.
 */
const MoreMedia = ({ what, list, rest, isFirst }: MoreMediaProps) => (
  <ListEnd rest={rest} onMore={() => void list.loadMore()} what={`the ${what}`} className="px-0">
    {isFirst ? (
      <div className="flex flex-wrap gap-2">
        {[1, 2, 3, 4].map((number) => (
          <Skeleton key={number} className="size-37.5 rounded-lg" />
        ))}
      </div>
    ) : (
      <Dots className="mx-auto block size-4 text-brand" />
    )}
  </ListEnd>
);

/**
 * Pictures and videos share this limit in the overview: 7 pictures followed by 5 videos fill it
 * with 7 and 3.
 */
const MOST_MEDIA = 10;
const MOST_FILES = 8;

interface OverviewProps {
  entries: readonly MediaEntry[];
  onFilter(filter: MediaFilter): void;
  onOpen(picture: MediaEntry): void;
  onGoToMessage(id: string): void;
}

/** The latest of everything. */
function Overview({ entries, onFilter, ...actions }: OverviewProps) {
  // The entries arrive already searched and ordered, so cutting off the first few is enough here.
  // With 'Oldest' chosen the overview therefore begins with the oldest.
  const files = entries.filter(({ kind }) => kind === 'file');
  const media = entries.filter(({ kind }) => kind !== 'file');
  // Decides where "See all" leads: to the photos if there is at least one, otherwise to the
  // videos, as the photos would be an empty page. The files get their link only when some are cut
  // off, so with 9 but not with 8.
  const hasPictures = media.some(({ kind }) => kind === 'image');
  return (
    <>
      {media.length > 0 && (
        <section>
          <SectionHead
            title="Photos and videos"
            onSeeAll={() => onFilter(hasPictures ? 'Photos' : 'Videos')}
          />
          <MediaStrip entries={media.slice(0, MOST_MEDIA)} {...actions} />
        </section>
      )}
      {files.length > 0 && (
        <section>
          <SectionHead
            title="Files"
            onSeeAll={files.length > MOST_FILES ? () => onFilter('Files') : undefined}
          />
          <FileRows entries={files.slice(0, MOST_FILES)} {...actions} />
        </section>
      )}
    </>
  );
}

/**
 * Without `onSeeAll` the head is only a title.
 */
const SectionHead = ({ title, onSeeAll }: { title: string; onSeeAll?(): void }) => (
  <header className="mb-2.5 flex items-baseline justify-between gap-4">
    <h2 className="text-base font-semibold">{title}</h2>
    {onSeeAll && (
      <button
        type="button"
        onClick={onSeeAll}
        className="rounded-sm text-sm font-medium text-brand hover:underline"
      >
        See all
      </button>
    )}
  </header>
);
