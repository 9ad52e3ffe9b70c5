import { registerDataClasses } from 'core/start/models';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { defineLogStore } from 'core/utils/log/LogIndexStorage';
import { defineSessionStore } from 'core/utils/storage/session/SessionIndexedStorage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { startTranslation } from 'core/utils/translation/translate';

/** Steps that run before any service exists, in this order. */
export const configurationSteps: (() => void)[] = [
  startTranslation,
  registerIcons,
  registerDataClasses,
  defineLogStore,
  defineSessionStore,
  registerSyncStores,
];
