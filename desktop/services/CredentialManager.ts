/*
 * Keeps one email and password as an encrypted line in a file and reads them back. Saving turns
 * the pair into JSON, encrypts it and replaces the file; loading goes the opposite way and checks
 * the shape before it returns anything. Saving, loading and clearing report a failure in their
 * answer instead of throwing. `getCredentialManager` shares one instance across the process.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { RequestAnswer } from '../../bridge';
import { Cipher } from '../utils/cipher';
import { replaceOwnFile } from '../utils/replace-file';

interface SavedCredentials {
  email: string;
  password: string;
}

/** Keeps the remembered sign-in in an encrypted file. */
export class CredentialManager {
  private readonly file: string;
  private readonly cipher: Cipher;

  constructor(private readonly storageDir: string) {
    this.file = join(storageDir, '.rivive-creds');
    this.cipher = new Cipher(storageDir);
    console.log('📁 Credentials will be saved to:', this.file);
  }

  saveCredentials(email: string, password: string): RequestAnswer<'auth:saveCredentials'> {
    try {
      // Encrypted before the file is replaced, so a failure here leaves an earlier sign-in in
      // place.
      const line = this.cipher.encrypt(JSON.stringify({ email, password } satisfies SavedCredentials));
      mkdirSync(this.storageDir, { recursive: true });
      replaceOwnFile(this.file, line);
      console.log('✅ Credentials saved securely');
      return { success: true };
    } catch (error) {
      return failure('❌ Error saving credentials:', error);
    }
  }

  /** Deletes a file that cannot be read, so that later starts do not fail on it again. */
  loadCredentials(): RequestAnswer<'auth:loadCredentials'> {
    // No file is an ordinary case: the answer has a `message`, not an `error`.
    if (!this.hasCredentials()) {
      console.log('ℹ️ No saved credentials found');
      return { success: false, message: 'No saved credentials' };
    }
    try {
      const { email, password } = parse(this.cipher.decrypt(readFileSync(this.file, 'utf8')));
      console.log('✅ Credentials loaded');
      return { success: true, email, password };
    } catch (error) {
      // Does not throw even if deleting fails, so the caller still learns why reading failed.
      this.clearCredentials();
      return failure('❌ Error loading credentials:', error);
    }
  }

  clearCredentials(): RequestAnswer<'auth:clearCredentials'> {
    try {
      // Nothing to delete counts as success, so clearing twice is fine.
      if (this.hasCredentials()) {
        rmSync(this.file);
        console.log('✅ Credentials cleared');
      }
      return { success: true };
    } catch (error) {
      return failure('❌ Error clearing credentials:', error);
    }
  }

  hasCredentials(): boolean {
    return existsSync(this.file);
  }
}

function parse(text: string): SavedCredentials {
  let saved: SavedCredentials | null;
  try {
    saved = JSON.parse(text);
  } catch {
    console.log('❌ Corrupted credentials file, clearing...');
    // A fixed text, because the message of `JSON.parse` can quote its input, which here is the
    // decrypted sign-in.
    throw new Error('Corrupted credentials file');
  }
  if (typeof saved?.email !== 'string' || typeof saved.password !== 'string') {
    console.log('❌ Invalid credentials format, clearing...');
    throw new Error('Invalid credentials format');
  }
  return saved;
}

function failure(logLine: string, error: unknown): { success: false; error: string } {
  const { message } = error as Error;
  console.error(logLine, message);
  return { success: false, error: message };
}

let manager: CredentialManager | undefined;

/**
 * Only the folder of the first call counts; later calls get the same instance whatever they pass.
 */
export function getCredentialManager(storageDir: string): CredentialManager {
  manager ??= new CredentialManager(storageDir);
  return manager;
}
