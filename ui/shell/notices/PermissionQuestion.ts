import { useEffect } from 'react';
import { requestPermission } from '../../core/notifications/show';
import { useAuthContext } from '../../core/session';

/** Asks the system for leave to show notices, once somebody is signed in to whom they go. */
export function PermissionQuestion(): null {
  const { loginCompleted, employee } = useAuthContext();
  useEffect(() => {
    if (loginCompleted && employee) void requestPermission();
  }, [loginCompleted, employee]);
  return null;
}
