import { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { Case } from 'core/module/cases/Case';
import { CaseJob } from 'core/module/cases/CaseJob';
import { DeviceSettings } from 'core/module/device/DeviceSettings';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { NotificationChannel } from 'core/utils/notifications/NotificationChannel';
import { PasswordRule } from 'core/module/password/PasswordRule';
import { AccessCard } from 'core/module/scannable/AccessCard';
import { Beacon } from 'core/module/scannable/Beacon';
import { Shift } from 'core/module/shifts/Shift';
import { ShiftCase } from 'core/module/shifts/ShiftCase';
import { UserApplication } from 'core/module/shifts/UserApplication';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { User } from 'core/module/user/User';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { Sound } from 'core/utils/audio/Sound';
import { Image } from 'core/utils/camera/Image';
import { StageConfig } from 'core/utils/config/StageConfig';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';
import { Position } from 'core/utils/geolocation/Position';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { LogEntry } from 'core/utils/log/LogEntry';
import { registerModels } from 'core/utils/model/modelRegistry';
import { Observer } from 'core/utils/model/Observer';
import { Progress } from 'core/utils/model/Progress';
import { HardwareActiveTest } from 'core/utils/status/HardwareActiveTest';
import { HardwarePassiveTest } from 'core/utils/status/HardwarePassiveTest';
import { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoreIndex } from 'core/utils/storage/database/adapter/DBObjectStoreIndex';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { SessionPiece } from 'core/utils/storage/session/SessionPiece';
import { StateParams } from 'core/utils/storage/session/StateParams';
import { Token } from 'core/utils/storage/session/Token';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { NativeTimer } from 'core/utils/timer/NativeTimer';
import { TimerConfig } from 'core/utils/timer/TimerConfig';
import { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';
import { Toast } from 'core/utils/toast/Toast';

/** Configuration step: a class that is not named here cannot be built again from its stored records. */
export function registerDataClasses(): void {
  registerModels({
    AccessCard,
    AlarmProfile,
    Beacon,
    Case,
    CaseIdResponseMapper,
    CaseJob,
    DBObjectStore,
    DBObjectStoreIndex,
    Dependency,
    DependencyGroup,
    DeviceSettings,
    HTTPReject,
    HTTPReqOptions,
    HTTPRequest,
    HTTPResponse,
    HardwareActiveTest,
    HardwarePassiveTest,
    HeaderEntry,
    Image,
    LogEntry,
    NativeTimer,
    NotificationChannel,
    Observer,
    PasswordRule,
    Position,
    Progress,
    QueryFilter,
    RequestTicket,
    SelectEntry,
    SelectTextEntry,
    SessionPiece,
    Shift,
    ShiftCase,
    Sound,
    StageConfig,
    StateParams,
    TimeBreak,
    TimerConfig,
    TimerSnapshot,
    Toast,
    Token,
    TourCase,
    User,
    UserApplication,
    WorkTimeTrack,
  });
}
