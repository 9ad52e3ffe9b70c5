export interface ProgressFigures {
  /** Translation keys of the two lines above the figures. */
  localeTitle?: string;
  localeSubtitle?: string;
  /** Numbers, or texts such as file sizes; then `percent` is given, too. */
  done?: number | string;
  total?: number | string;
  percent?: number;
}

/** What the wait popup shows. */
export interface LoadingRecord extends ProgressFigures {
  /** Translation key; "PLEASE_WAIT" without one. */
  title?: string;
  /** Translation key or ready text. */
  subTitle?: string;
  showProgress?: boolean;
  abort?: () => void;
}
