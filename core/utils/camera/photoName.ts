import { dayjs } from 'core/utils/helpers/dayjs';

/** A photo in the portal is called by the minute in which it was taken: "06.05.2024 - 14:06.jpg". */
export function photoName(): string {
  return `${dayjs().startOf('second').add(29, 'seconds').format('DD.MM.YYYY - HH:mm')}.jpg`;
}
