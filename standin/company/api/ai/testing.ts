import { Window } from 'happy-dom';
import { type Company, startCompany } from '../..';
import { type CompanyControls, controlsOf } from '../../client';

export const INES = 'ines.halvorsen@tarnfield.com';

export interface Visit {
  company: Company;
  controls: CompanyControls;
  /** Sends to the employee API and returns the answer. */
  post(path: string, body: object, token?: string): Promise<{ token: string; data: { token: string } }>;
  /** Of Ines, who has not entered a workspace yet. */
  token: string;
}

/** Starts a company, and a page at it in which the interface's code can be loaded afterwards. */
export async function visitCompany(): Promise<Visit> {
  const company = await startCompany();
  const window = new Window({ url: company.url });
  const { document, localStorage, sessionStorage, navigator, location } = window;
  const { CustomEvent, DOMParser, HTMLElement, Element, Node } = window;
  const parts = { document, localStorage, sessionStorage, navigator, location };
  for (const [name, value] of Object.entries({
    window,
    ...parts,
    CustomEvent,
    DOMParser,
    HTMLElement,
    Element,
    Node,
  }))
    Object.defineProperty(globalThis, name, { value, configurable: true, writable: true });
  document.head.innerHTML = `<meta name="rivive:servers" content='${JSON.stringify({ api: company.url })}'>`;
  const post: Visit['post'] = async (path, body, token = '') => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
    const answer = await fetch(`${company.url}/api/v1/employee${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    });
    return answer.json();
  };
  const account = { email: INES, password: 'kessock-weir', platform: 'web', device_id: 'page' };
  const { token } = await post('/login', account);
  return { company, controls: controlsOf(company.url), post, token };
}
