/*
 * Fills the window with a 404 message and a link home, and logs the path that led here.
 */
import { useEffect } from 'react';
import { Link, useLocation } from 'react-router';

export function NotFoundPage() {
  const { pathname } = useLocation();
  // Runs again when the path changes, so a second wrong address is logged too.
  useEffect(() => {
    console.error('404 Error: User attempted to access non-existent route:', pathname);
  }, [pathname]);
  return (
    <main className="grid h-dvh place-content-center bg-ground p-6 text-center">
      <h1 className="text-2xl font-semibold">404</h1>
      <p className="mt-2 text-base text-quiet">Oops! Page not found</p>
      <Link to="/" className="mt-5 text-base font-medium text-brand underline-offset-2 hover:underline">
        Return to Home
      </Link>
    </main>
  );
}
