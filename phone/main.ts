import { kind } from 'phone/bridge/platform';
import { needsFrame, showFrame } from 'phone/panel/showFrame';
import { startPhone } from 'phone/startPhone';

// The start page loads this script before everything else. In a desktop browser it does nothing.
if (kind && needsFrame()) showFrame(kind);
else if (kind) startPhone(kind);
