/** A value for the field named like the test, or a record of fields of the test's group. */
export type TestValue = boolean | number | string | undefined | Record<string, boolean | number | string | undefined>;

export interface HardwareTest {
  iosOnly: boolean;
  androidOnly: boolean;
  disabled: boolean;
  /** Called after a change was written; with one-entry records when the test reports records. */
  onChange?: (newValue: TestValue, oldValue: TestValue) => void;
}
