import { parse, stringify } from 'flatted';

type Replacer = (key: string, value: unknown) => unknown;

/** JSON that keeps circular and shared references: the text form of everything the app stores. */
export const CircularJSON = {
  parse: (text: string): unknown => parse(text) as unknown,
  stringify: (value: unknown, replacer?: Replacer, indentation?: string | number): string =>
    stringify(value, replacer, indentation),
};
