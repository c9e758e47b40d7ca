/**
 * The app's own native module for what no library offers: alarms and timers, home accessories and Apple Health.
 * A build may lack it, or some of its functions.
 */
export type DeviceSystemModule = Partial<{
  alarmAuthorization(): Promise<string>;
  alarmRequestAuthorization(): Promise<string>;
  alarmList(): Promise<unknown[]>;
  alarmSchedule(alarm: NewAlarm): Promise<unknown>;
  alarmCancel(id: string): Promise<unknown>;
  homeAuthorization(): Promise<string>;
  homeRequestAuthorization(): Promise<string>;
  homeList(): Promise<HomeAccessory[]>;
  homeSet(change: HomeChange): Promise<unknown>;
  healthAuthorization(): Promise<string>;
  healthRequestAuthorization(): Promise<string>;
  healthSteps(range: HealthRange): Promise<unknown>;
  healthSleep(range: HealthRange): Promise<unknown>;
}>;

export type NewAlarm = { label: string } & (
  | { timerSeconds: number }
  | { fireAtMs: number }
  /** 1 is Sunday. Without weekdays it rings once. */
  | { hour: number; minute: number; weekdays: number[] }
);

/** The module reports further fields, which go to the agent unchanged. */
export type HomeAccessory = { id: string; reachable: boolean; writable: readonly string[] };

export type HomeChange = { accessoryId: string; characteristic: string; value: boolean | number | string };

type HealthRange = { startMs: number; endMs: number };

export function deviceSystemModule(): DeviceSystemModule | null {
  return null;
}
