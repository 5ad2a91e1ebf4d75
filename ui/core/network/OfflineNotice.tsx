/*
 * Draws a red bar that says the connection is gone; it takes no props and does not look at the
 * network itself, so whoever renders it decides when it shows.
 */
import { WifiOff } from 'lucide-react';

export function OfflineNotice() {
  return (
    <div
      role="status"
      className="flex w-full items-center justify-center gap-2 bg-linear-to-r from-[#dc1640] to-[#d63a3a] px-4 py-2 shadow-[0_2px_8px_rgb(220_22_64/0.3)]"
    >
      <span className="grid size-5 shrink-0 place-items-center rounded-full bg-white/25">
        <WifiOff size={12} strokeWidth={1.35} absoluteStrokeWidth className="text-white" />
      </span>
      <span className="text-sm font-medium text-white">
        No internet connection. Please check your network.
      </span>
    </div>
  );
}
