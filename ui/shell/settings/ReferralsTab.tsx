/*
 * Shows the employee's referral link and three ways to use it: copy it, send it by email, or open
 * it. The link is built from the employee's id on each render, and all three buttons take that
 * same link.
 */
import { Copy, ExternalLink, Mail } from 'lucide-react';
import { Button, Input } from '../../core/controls';
import { useAuthContext } from '../../core/session';
import { toast } from '../../core/toast';
import { openLink } from '../../core/window/links';
import { GRADIENT_LOGO_URL } from './tables';
import { referralUrl } from './website';

/**
 * Both parts are encoded, since a bare & in the link would end the body early. The two line breaks
 * before the link travel as %0A%0A.
 */
function mailAbout(link: string): string {
  const subject = 'Have a look at Rivive';
  const body = `We use Rivive for our working day: chat, tasks, calls and hours in one window.\n\n${link}`;
  return `mailto:?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}

async function copy(link: string): Promise<void> {
  try {
    // The browser may refuse the clipboard, and the promise then rejects. Waiting for it keeps
    // 'Link copied' from appearing when nothing was copied.
    await navigator.clipboard.writeText(link);
    toast.success('Link copied');
  } catch (error) {
    toast.error('Couldn’t copy the link', (error as Error).message);
  }
}

export function ReferralsTab() {
  const { employee } = useAuthContext();
  // Without an employee there is no id to build a link from, so nothing is drawn.
  if (!employee) return null;
  const link = referralUrl(employee.id);
  return (
    <section className="max-w-130 py-8">
      <img src={GRADIENT_LOGO_URL} alt="" className="size-14" />
      <h2 className="mt-5 text-lg font-semibold">Know a team that would like Rivive?</h2>
      <p className="mt-1 text-base text-quiet">
        Send them your link. It opens our website, which then knows who sent them.
      </p>
      <div className="mt-5 flex gap-2">
        <Input
          dense
          readOnly
          aria-label="Your referral link"
          value={link}
          onFocus={(event) => event.currentTarget.select()}
        />
        <Button onClick={() => copy(link)}>
          <Copy />
          Copy link
        </Button>
      </div>
      <div className="mt-3 flex gap-2">
        <Button variant="outline" onClick={() => openLink(mailAbout(link))}>
          <Mail />
          Send by email
        </Button>
        <Button variant="quiet" onClick={() => openLink(link)}>
          <ExternalLink />
          See what it opens
        </Button>
      </div>
    </section>
  );
}
