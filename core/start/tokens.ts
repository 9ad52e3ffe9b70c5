import { ErrorHandler, Provider } from '@angular/core';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { LogErrorHandler } from 'core/utils/log/LogErrorHandler';
import { LogExport } from 'core/utils/log/LogExport';
import { LogIndexStorage } from 'core/utils/log/LogIndexStorage';
import { Screens } from 'core/utils/navigation/Screens';
import { NFCService } from 'core/utils/nfc/NFCService';
import { ConnectionManager } from 'core/utils/storage/database/adapter/ConnectionManager';
import { FullStorage } from 'core/utils/storage/FullStorage';
import { Session } from 'core/utils/storage/session/Session';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { CONNECTIONS } from 'core/utils/tokens/CONNECTIONS';
import { DATABASE_IMAGES } from 'core/utils/tokens/DATABASE_IMAGES';
import { DEBUG_STORAGE } from 'core/utils/tokens/DEBUG_STORAGE';
import { FULL_STORAGE } from 'core/utils/tokens/FULL_STORAGE';
import { HOOKS } from 'core/utils/tokens/HOOKS';
import { LOG } from 'core/utils/tokens/LOG';
import { LOG_EXPORT } from 'core/utils/tokens/LOG_EXPORT';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';
import { NFC } from 'core/utils/tokens/NFC';
import { SCREENS } from 'core/utils/tokens/SCREENS';
import { SESSION } from 'core/utils/tokens/SESSION';
import { SESSION_SERIALIZER } from 'core/utils/tokens/SESSION_SERIALIZER';
import { VERSIONS } from 'core/utils/tokens/VERSIONS';
import { VersionService } from 'core/utils/update/VersionService';

/** Ties each token that the utils ask for to the class that answers. */
export const serviceTokens: Provider[] = [
  { provide: ErrorHandler, useClass: LogErrorHandler },
  { provide: CONFIG, useExisting: Config },
  { provide: CONNECTIONS, useExisting: ConnectionManager },
  { provide: DATABASE_IMAGES, useExisting: DebugStorage },
  { provide: DEBUG_STORAGE, useExisting: DebugStorage },
  { provide: FULL_STORAGE, useExisting: FullStorage },
  { provide: HOOKS, useExisting: HookService },
  { provide: LOG, useExisting: Log },
  { provide: LOG_EXPORT, useExisting: LogExport },
  { provide: LOG_STORE, useExisting: LogIndexStorage },
  { provide: NFC, useExisting: NFCService },
  { provide: SCREENS, useExisting: Screens },
  { provide: SESSION, useExisting: Session },
  { provide: SESSION_SERIALIZER, useExisting: SessionSerializer },
  { provide: VERSIONS, useExisting: VersionService },
];
