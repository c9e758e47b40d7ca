/** What only phones do during a call. Packages without the native module do nothing either. */

/** Lets the app's window show over the lock screen. */
export function setOverLockScreen(_on: boolean): void {}

/** Turns the screen dark while the phone is held to the ear. */
export function setProximity(_on: boolean): void {}
