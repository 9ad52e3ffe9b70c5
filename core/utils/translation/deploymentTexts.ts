/** What a deployment sets for itself and the texts only quote. */
interface DeploymentTexts {
  /** As people read it: "+49 (0) 30 23125 000". */
  supportNumber: string;
  privacyPage: string;
  /** Page with the installation file. */
  downloadPage: string;
  /** Web sites that the app's sounds come from, separated by blanks. */
  soundSites: string;
}

type Language = 'de' | 'en' | 'fr' | 'pl';

/** The build writes it in. Unit tests run without. */
declare const QLM_TEXTS: Record<Language, Partial<DeploymentTexts>>;

const ofThisBuild: Partial<typeof QLM_TEXTS> = typeof QLM_TEXTS === 'undefined' ? {} : QLM_TEXTS;

/** For whatever a deployment leaves open. Nobody answers the numbers. */
const demo = {
  supportNumber: '+49 (0) 30 23125 000',
  downloadPage: 'https://www.example.com/app',
  soundSites: 'sounds.example.com alarms.example.org',
};
const frenchDemo = { ...demo, supportNumber: '+33 (0) 1 99 00 12 34' };

function textsFor(language: Language, soundsFrom: string, defaults = demo) {
  const privacyPage = `https://www.example.com/${language}/privacy`;
  const texts: DeploymentTexts = { ...defaults, privacyPage, ...ofThisBuild[language] };
  return {
    /** Dialable: a plus sign and digits. */
    supportNumber: texts.supportNumber.replace(/\(0\)|[^+\d]/g, ''),
    supportNumberReadable: texts.supportNumber,
    privacyPage: texts.privacyPage,
    /** As people type it. */
    downloadSite: texts.downloadPage.replace(/^https?:\/\//, ''),
    /** Lines of the credits. */
    soundSources: texts.soundSites
      .split(' ')
      .map((site) => `- ${soundsFrom} ${site}<br>`)
      .join(''),
  };
}

export const deploymentTexts = {
  de_de: textsFor('de', 'Töne von'),
  en_us: textsFor('en', 'sounds from'),
  fr_fr: textsFor('fr', 'sons du site', frenchDemo),
  pl_pl: textsFor('pl', 'dźwięków ze strony'),
};
