import { linkedPages } from '../../demo/links';
import { type EmployeeContext, type Endpoints, texts } from '../../server/endpoints';

export const linkPreview: Endpoints<EmployeeContext> = {
  /** Of a page that nobody knows it says nothing, as of one that says nothing about itself. */
  'GET /chat/link-preview': ({ query, url }) => {
    const page = linkedPages[texts(query, 'url').url];
    const { picture, ...data } = page ?? { title: null, description: null, site_name: null };
    return { status: true, data: { ...data, image: picture ? `${url}/linked/${picture}` : null } };
  },
};
