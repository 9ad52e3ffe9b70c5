import type { Route } from 'server/http/Route';
import { absenceRoutes } from 'server/routes/absences';
import { alarmRoutes } from 'server/routes/alarms';
import { caseRoutes } from 'server/routes/cases';
import { checkpointRoutes } from 'server/routes/checkpoints';
import { developerRoutes } from 'server/routes/developers';
import { deviceRoutes } from 'server/routes/device';
import { feedbackRoutes } from 'server/routes/feedback';
import { fileRoutes } from 'server/routes/files';
import { formRoutes } from 'server/routes/formCases';
import { incidentRoutes } from 'server/routes/incidents';
import { keyRoutes } from 'server/routes/keys';
import { jobCaseRoutes } from 'server/routes/jobCases';
import { languageRoutes } from 'server/routes/languages';
import { loginRoutes } from 'server/routes/login';
import { memoRoutes } from 'server/routes/memos';
import { notificationRoutes } from 'server/routes/notifications';
import { scheduleRoutes } from 'server/routes/schedules';
import { shiftRoutes } from 'server/routes/shifts';
import { shiftSwapRoutes } from 'server/routes/shiftSwaps';
import { siteTimeRoutes } from 'server/routes/siteTime';
import { tourCaseRoutes } from 'server/routes/tourCases';
import { tourRoutes } from 'server/routes/tours';
import { userRoutes } from 'server/routes/users';
import { workTimeRoutes } from 'server/routes/workTime';
import { zoneRoutes } from 'server/routes/zones';

/** Every feature adds its routes here. */
export const routes: Route[] = [
  ...loginRoutes,
  ...userRoutes,
  ...deviceRoutes,
  ...developerRoutes,
  ...notificationRoutes,
  ...languageRoutes,
  ...feedbackRoutes,
  ...zoneRoutes,
  ...checkpointRoutes,
  ...keyRoutes,
  ...jobCaseRoutes,
  ...formRoutes,
  ...scheduleRoutes,
  ...tourCaseRoutes,
  ...tourRoutes,
  ...incidentRoutes,
  ...memoRoutes,
  ...fileRoutes,
  ...caseRoutes,
  ...absenceRoutes,
  ...shiftRoutes,
  ...shiftSwapRoutes,
  ...workTimeRoutes,
  ...siteTimeRoutes,
  ...alarmRoutes,
];
