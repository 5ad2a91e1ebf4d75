import { createLogger } from '../logger';
import { getSessionStorage } from '../session';
import { getContentType, validateFileSize } from './file-rules';
import { generateChatFileKeyPath, generateProfilePictureKeyPath } from './key-paths';
import { keyInAddress, type ObjectStore, openStore, resolveStorageRegion, trimSettings } from './store';

type Id = number | string | null;
type Progress = (percent: number) => void;

const UPLOAD_TIMEOUT = 90_000;

const log = createLogger({ prefix: 'DO_UPLOAD' });

/** Asked for with every operation: the session's company, and with it the bucket, may have changed since the last. */
function currentStore(): ObjectStore {
  const given = getSessionStorage();
  if (!given) {
    log.error('No storage settings found');
    throw new Error('DigitalOcean client not initialized');
  }
  const settings = trimSettings(given);
  const { key, secret, bucket } = settings;
  const region = resolveStorageRegion(settings);
  if (!region) {
    log.error('Storage settings missing region. Received fields:', Object.keys(given));
    throw new Error('Storage settings missing region (and no endpoint to derive it from)');
  }
  if (!key || !secret) {
    log.error('Storage settings missing credentials. key?', Boolean(key), 'secret?', Boolean(secret));
    throw new Error('Storage settings missing key or secret');
  }
  if (!bucket) {
    log.error('Storage settings missing bucket. Received fields:', Object.keys(given));
    throw new Error('Storage settings missing bucket');
  }
  return openStore({ ...settings, region, key, secret, bucket });
}

let lastMoment = 0;

/** The time now, yet never the same twice: files of one name that are sent together must not become one object. */
function nextMoment(): Date {
  lastMoment = Math.max(Date.now(), lastMoment + 1);
  return new Date(lastMoment);
}

/** A failure is logged under `failure` and goes on to the caller. */
async function logged<T>(failure: string, work: Promise<T>): Promise<T> {
  try {
    return await work;
  } catch (error) {
    log.error(failure, error);
    throw error;
  }
}

/** Sends a copy held in memory: the file on disk may change or go meanwhile. */
async function put(store: ObjectStore, file: File, keyPath: string): Promise<void> {
  const { name, type, lastModified } = file;
  const copy = new File([await file.arrayBuffer()], name, { type, lastModified });
  await store.put(keyPath, copy, getContentType(copy), AbortSignal.timeout(UPLOAD_TIMEOUT));
}

/** The way of files to and from the company's object store. What it answers goes to the employee API as it is. */
export const storageUploadService = {
  /** The address that names a stored file to the employee API. */
  addressOf: (keyPath: string): string => currentStore().addressOf(keyPath),

  async uploadFile(file: File, receiverId?: Id, groupId?: Id, onProgress?: Progress) {
    const store = currentStore();
    validateFileSize(file);
    const keyPath = generateChatFileKeyPath(file.name, nextMoment(), receiverId, groupId);
    await logged('Failed to upload:', put(store, file, keyPath));
    onProgress?.(100);
    return { keyPath };
  },

  /** Anyone who offers the picture has made it small enough. */
  async uploadProfilePicture(file: File, userId: number | string, onProgress?: Progress) {
    const store = currentStore();
    const keyPath = generateProfilePictureKeyPath(userId, file.name);
    await logged('Failed to upload profile picture:', put(store, file, keyPath));
    onProgress?.(100);
    return { keyPath };
  },

  /** Takes the object's key or any of its addresses, as `fixMovContentType` does. */
  async deleteFile(keyOrAddress: string): Promise<true> {
    const store = currentStore();
    const keyPath = keyInAddress(keyOrAddress, store) ?? keyOrAddress;
    await logged('Failed to delete file:', store.delete(keyPath));
    return true;
  },

  /** Lets players take a MOV file for the MP4 that they can play. Returns whether that is now so. */
  async fixMovContentType(keyOrAddress: string): Promise<boolean> {
    const store = currentStore();
    const keyPath = keyInAddress(keyOrAddress, store) ?? keyOrAddress;
    try {
      await store.retype(keyPath, 'video/mp4');
      return true;
    } catch (error) {
      log.error('Failed to fix MOV Content-Type:', error);
      return false;
    }
  },
};
