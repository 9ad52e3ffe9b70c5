import * as _ from 'core/utils/_';

interface Call {
  url?: string;
  data?: unknown;
}

/** The id of an identity card logs its owner in, so it is as secret as a password. Ids of checkpoints are not. */
export function withoutCardIds({ url, data }: Call): Call {
  return {
    url: url?.replace(/([?&]tagId=)[^&]*/, '$1***'),
    data: _.isPlainObject(data) ? _.omit(data as Record<string, unknown>, ['tag_id', 'authCardTagId']) : data,
  };
}
