import { createCipheriv, createDecipheriv, createHash, randomBytes, scryptSync } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { hostname, userInfo } from 'node:os';
import { join } from 'node:path';
import type { RequestAnswer } from '../../bridge';
import { replaceOwnFile } from '../utils/replace-file';

const CIPHER = 'aes-256-cbc';

interface SavedCredentials {
  email: string;
  password: string;
}

/** Keeps the remembered sign-in in an encrypted file. */
export class CredentialManager {
  private readonly file: string;
  private readonly passphrase = process.env.RIVIVE_ENCRYPTION_KEY || machineKey();

  constructor(
    private readonly storageDir: string,
    private readonly salt: string,
  ) {
    this.file = join(storageDir, '.rivive-creds');
    console.log('📁 Credentials will be saved to:', this.file);
  }

  saveCredentials(email: string, password: string): RequestAnswer<'auth:saveCredentials'> {
    try {
      const line = this.encrypt(JSON.stringify({ email, password } satisfies SavedCredentials));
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
    if (!this.hasCredentials()) {
      console.log('ℹ️ No saved credentials found');
      return { success: false, message: 'No saved credentials' };
    }
    try {
      const { email, password } = parse(this.decrypt(readFileSync(this.file, 'utf8')));
      console.log('✅ Credentials loaded');
      return { success: true, email, password };
    } catch (error) {
      this.clearCredentials();
      return failure('❌ Error loading credentials:', error);
    }
  }

  clearCredentials(): RequestAnswer<'auth:clearCredentials'> {
    try {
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

  private key(): Buffer {
    return scryptSync(this.passphrase, this.salt, 32, { N: 16384, r: 8, p: 1 });
  }

  private encrypt(text: string): string {
    const vector = randomBytes(16);
    const cipher = createCipheriv(CIPHER, this.key(), vector);
    return `${vector.toString('hex')}:${cipher.update(text, 'utf8', 'hex')}${cipher.final('hex')}`;
  }

  private decrypt(line: string): string {
    const [vector = '', content = ''] = line.split(':');
    const decipher = createDecipheriv(CIPHER, this.key(), Buffer.from(vector, 'hex'));
    return decipher.update(content, 'hex', 'utf8') + decipher.final('utf8');
  }
}

function parse(text: string): SavedCredentials {
  let saved: SavedCredentials | null;
  try {
    saved = JSON.parse(text);
  } catch {
    console.log('❌ Corrupted credentials file, clearing...');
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

function userName(): string {
  try {
    return userInfo().username;
  } catch {
    // In a container the account may have no name.
    return `${process.getuid?.()}`;
  }
}

/** The default key, which only this computer and account can derive. */
function machineKey(): string {
  const name = ['rivive', hostname(), userName(), 'v1'].join('-');
  return createHash('sha256').update(name).digest('hex').slice(0, 32);
}

let manager: CredentialManager | undefined;

export function getCredentialManager(storageDir: string): CredentialManager {
  // Set by the build. A file can only be read with the salt that it was written with.
  manager ??= new CredentialManager(storageDir, process.env.BUILD_CREDENTIALS_SALT as string);
  return manager;
}
