/*
 * Hands the model registry one map of data classes, from site, user and task types to requests,
 * tickets, timers and log entries. It runs once as a step of configurationSteps, after the icons
 * and before the log and session stores are defined, so the classes are known before any service
 * exists. The imports are used as values, not as types, so loading this module loads each listed
 * class too. A new data class needs both an import and an entry in the map.
 */
import { Absence } from 'core/module/absences/Absence';
import { AbsenceType } from 'core/module/absences/AbsenceType';
import { VacationContingent } from 'core/module/absences/VacationContingent';
import { AlarmButtonConfig } from 'core/module/alarm/manualAlarm/AlarmButtonConfig';
import { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { Case } from 'core/module/cases/Case';
import { CaseJob } from 'core/module/cases/CaseJob';
import { Change } from 'core/module/changes/Change';
import { ChangeEntry } from 'core/module/changes/ChangeEntry';
import { Comment } from 'core/module/comments/Comment';
import { CommentTicketLineSpot } from 'core/module/comments/CommentTicketLineSpot';
import { CounterSettings } from 'core/module/counter/CounterSettings';
import { RequestMock } from 'core/module/debug/console/RequestMock';
import { DeviceSettings } from 'core/module/device/DeviceSettings';
import { File } from 'core/module/file/File';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { Incident } from 'core/module/incident/Incident';
import { IncidentType } from 'core/module/incident/IncidentType';
import { Memo } from 'core/module/memos/Memo';
import { MemoRepository } from 'core/module/memos/MemoRepository';
import { SaveIncidentRM } from 'core/module/incident/SaveIncidentRM';
import { UploadIncidentImageTicketLineSpot } from 'core/module/incident/UploadIncidentImageTicketLineSpot';
import { OfflineScan } from 'core/module/offlineMode/OfflineScan';
import { PasswordRule } from 'core/module/password/PasswordRule';
import { AccessCard } from 'core/module/scannable/AccessCard';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Key } from 'core/module/scannable/key/Key';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import { Occurrence } from 'core/module/schedule/Occurrence';
import { OccurrenceNotification } from 'core/module/schedule/OccurrenceNotification';
import { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { Shift } from 'core/module/shifts/Shift';
import { ShiftCase } from 'core/module/shifts/ShiftCase';
import { SwapRequest } from 'core/module/shifts/SwapRequest';
import { UserApplication } from 'core/module/shifts/UserApplication';
import { FormFieldDate } from 'core/module/task/form/field/FormFieldDate';
import { FormFieldImage } from 'core/module/task/form/field/FormFieldImage';
import { FormFieldLabel } from 'core/module/task/form/field/FormFieldLabel';
import { FormFieldMultipleChoice } from 'core/module/task/form/field/FormFieldMultipleChoice';
import { FormFieldNumber } from 'core/module/task/form/field/FormFieldNumber';
import { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import { FormFieldSignature } from 'core/module/task/form/field/FormFieldSignature';
import { FormFieldSingleChoice } from 'core/module/task/form/field/FormFieldSingleChoice';
import { FormFieldString } from 'core/module/task/form/field/FormFieldString';
import { FormFieldTextOption } from 'core/module/task/form/field/FormFieldTextOption';
import { FormFieldTime } from 'core/module/task/form/field/FormFieldTime';
import { Form } from 'core/module/task/form/Form';
import { FormCase } from 'core/module/task/form/FormCase';
import { FormCaseUploadTicketLineSpot } from 'core/module/task/form/FormCaseUploadTicketLineSpot';
import { FormFieldCase } from 'core/module/task/form/FormFieldCase';
import { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import { CreateJobCaseRM } from 'core/module/task/job/CreateJobCaseRM';
import { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseAbortTicketLineSpot } from 'core/module/task/job/JobCaseAbortTicketLineSpot';
import { JobCaseContinueTicketLineSpot } from 'core/module/task/job/JobCaseContinueTicketLineSpot';
import { JobCaseFinishTicketLineSpot } from 'core/module/task/job/JobCaseFinishTicketLineSpot';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { AbortTourCaseTicketLineSpot } from 'core/module/task/tour/AbortTourCaseTicketLineSpot';
import { CreateTourCaseResponseMapper } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import { MarkTourPointCaseTicketLineSpot } from 'core/module/task/tour/MarkTourPointCaseTicketLineSpot';
import { PauseTourCaseTicketLineSpot } from 'core/module/task/tour/PauseTourCaseTicketLineSpot';
import { ResumeTourCaseTicketLineSpot } from 'core/module/task/tour/ResumeTourCaseTicketLineSpot';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { User } from 'core/module/user/User';
import { Customer } from 'core/module/zone/Customer';
import { Zone } from 'core/module/zone/Zone';
import { Sound } from 'core/utils/audio/Sound';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { Image } from 'core/utils/camera/Image';
import { StageConfig } from 'core/utils/config/StageConfig';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';
import { Position } from 'core/utils/geolocation/Position';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { RequestCall } from 'core/utils/http/RequestCall';
import { LogEntry } from 'core/utils/log/LogEntry';
import { NativeMapPOI } from 'core/utils/map/NativeMapPOI';
import { POIManager } from 'core/utils/map/POIManager';
import { PointOfInterest } from 'core/utils/map/PointOfInterest';
import { registerModels } from 'core/utils/model/modelRegistry';
import { Observer } from 'core/utils/model/Observer';
import { Progress } from 'core/utils/model/Progress';
import { NotificationChannel } from 'core/utils/notifications/NotificationChannel';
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
  // The shorthand makes each key the imported identifier, so renaming a class here also changes
  // the name it is registered under, and records stored under the former name would no longer
  // match. Take care with Comment, File and Image: browsers have globals of the same names, so if
  // one of these imports were dropped, the shorthand would still refer to something, namely the
  // browser's class instead of the model. The order of the entries carries no meaning; they are
  // sorted by name to make a gap easy to spot.
  registerModels({
    AbortTourCaseTicketLineSpot,
    Absence,
    AbsenceType,
    AccessCard,
    AlarmButtonConfig,
    AlarmProfile,
    Beacon,
    Case,
    CaseIdResponseMapper,
    CaseJob,
    Change,
    ChangeEntry,
    CircularGeoFence,
    Comment,
    CommentTicketLineSpot,
    CounterSettings,
    CreateJobCaseRM,
    CreateTourCaseResponseMapper,
    Customer,
    DBObjectStore,
    DBObjectStoreIndex,
    Dependency,
    DependencyGroup,
    DeviceSettings,
    File,
    Form,
    FormCase,
    FormCaseUploadTicketLineSpot,
    FormFieldCase,
    FormFieldDate,
    FormFieldImage,
    FormFieldLabel,
    FormFieldMultipleChoice,
    FormFieldNumber,
    FormFieldOption,
    FormFieldOptionCase,
    FormFieldSignature,
    FormFieldSingleChoice,
    FormFieldString,
    FormFieldTextOption,
    FormFieldTime,
    HTTPReject,
    HTTPReqOptions,
    HTTPRequest,
    HTTPResponse,
    HardwareActiveTest,
    HardwarePassiveTest,
    HeaderEntry,
    Image,
    Incident,
    IncidentType,
    Job,
    JobCase,
    JobCaseAbortTicketLineSpot,
    JobCaseContinueTicketLineSpot,
    JobCaseFinishTicketLineSpot,
    Key,
    KeyRing,
    LogEntry,
    MarkTourPointCaseTicketLineSpot,
    Memo,
    MemoRepository,
    NativeMapPOI,
    NativeTimer,
    NotificationChannel,
    Observer,
    Occurrence,
    OccurrenceNotification,
    OfflineScan,
    POIManager,
    PasswordRule,
    PauseTourCaseTicketLineSpot,
    PointOfInterest,
    Position,
    Progress,
    QueryFilter,
    RequestCall,
    RequestMock,
    RequestTicket,
    ResumeTourCaseTicketLineSpot,
    SaveIncidentRM,
    ScheduleRule,
    SelectEntry,
    SelectTextEntry,
    SessionPiece,
    Shift,
    ShiftCase,
    Sound,
    StageConfig,
    StateParams,
    SwapRequest,
    Tag,
    TaskBucket,
    TaskCaseAbortMessage,
    TimeBreak,
    TimerConfig,
    TimerSnapshot,
    Toast,
    Token,
    Tour,
    TourCase,
    TourPoint,
    TourPointCase,
    UploadIncidentImageTicketLineSpot,
    User,
    UserApplication,
    VacationContingent,
    WorkTimeTrack,
    Zone,
  });
}
