import { Download } from 'lucide-react';
import { useState } from 'react';
import { Dots, FileTypeIcon, IconButton } from '../../../core/controls';
import { useImageUrl } from '../../../core/images';
import { downloadWithSaveDialog } from '../../../core/uploads';

interface FileAttachmentProps {
  fileName: string;
  /** Stands under the name. */
  fileType: string;
  /** The kind of the icon, for a file without a name. */
  type?: string;
  /** Key or address; without one the file cannot be downloaded. */
  fileUrl?: string;
}

/** A file of a message, to be saved. */
export function FileAttachment({ fileName, fileType, type, fileUrl }: FileAttachmentProps) {
  const url = useImageUrl(fileUrl);
  const [isDownloading, setDownloading] = useState(false);
  const download = async () => {
    setDownloading(true);
    await downloadWithSaveDialog(fileUrl ?? '', fileName);
    setDownloading(false);
  };
  return (
    <div className="mt-1.5 flex h-13 w-65 max-w-full items-center gap-2.5 rounded-lg border border-line pr-2 pl-2.5">
      <FileTypeIcon type={fileName.split('.').at(-1) || type || 'file'} width={32} height={32} />
      <span className="min-w-0 flex-1">
        <span className="block truncate text-sm font-medium" title={fileName}>
          {fileName}
        </span>
        <span className="block text-2xs text-faint">{fileType}</span>
      </span>
      <IconButton
        size="sm"
        label={isDownloading ? 'Downloading...' : 'Download file'}
        disabled={!url || isDownloading}
        onClick={(event) => {
          event.stopPropagation();
          void download();
        }}
      >
        {isDownloading ? <Dots className="size-4" /> : <Download className="size-4" />}
      </IconButton>
    </div>
  );
}
